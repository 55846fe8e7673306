import { z } from 'zod';
import { Timestamp } from './Timestamp';

/** `z.object` that builds its fields at its first use: building all of them delays the first view. */
export function lazyObject<Shape extends z.ZodRawShape>(createShape: () => Shape): z.ZodObject<Shape> {
  let shape: Shape | undefined;
  return new z.ZodObject({
    type: 'object',
    get shape() {
      shape ??= createShape();
      return shape;
    },
  }) as z.ZodObject<Shape>;
}

/** Accepts a database timestamp or its plain copy, as workers and REST answers carry it. */
export const timestampField = z.union([
  z
    .object({ seconds: z.number(), nanoseconds: z.number() })
    .transform(({ seconds, nanoseconds }) => new Timestamp(seconds, nanoseconds)),
  z
    .object({ _seconds: z.number(), _nanoseconds: z.number() })
    .transform(({ _seconds, _nanoseconds }) => new Timestamp(_seconds, _nanoseconds)),
]);

/** A list of enumeration values in which values that this version doesn't know are dropped. */
export const lenientList = <T extends z.ZodType>(item: T) =>
  z
    .array(z.unknown())
    .transform((values) => values.flatMap((value) => item.safeParse(value).data ?? []) as z.output<T>[]);

export const localizedTextField = z.object({ DE: z.string(), EN: z.string() });

export const AccountIdSchema = z.string().min(1);
export const WebuserIdSchema = z.string().regex(/^w\d+$/);
