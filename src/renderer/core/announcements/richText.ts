import { z } from 'zod';
import { lazyObject } from '@/renderer/data';

/** A node of the content service's rich text: a piece of text, or an element around further nodes. */
export interface RichTextNode {
  nodeType: string;
  value: string;
  marks: { type: string }[];
  /** The address of a hyperlink. */
  data: { uri?: string };
  content: RichTextNode[];
}

export const RichTextSchema: z.ZodType<RichTextNode> = lazyObject(() => ({
  nodeType: z.string(),
  value: z.string().default(''),
  marks: z.array(z.object({ type: z.string() })).default([]),
  data: z.object({ uri: z.string().optional() }).default({}),
  content: z.array(z.lazy(() => RichTextSchema)).default([]),
}));
