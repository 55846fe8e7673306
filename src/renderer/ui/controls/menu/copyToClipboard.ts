import { htmlToText } from '@/renderer/core/html/htmlToText';
import { PlatformBridge } from '@/renderer/core/platform';

/** Copies plain text, or with `isHtml` the text of a rich-text note. */
export async function copyToClipboard(text: string, isHtml = false): Promise<void> {
  PlatformBridge.writeToClipboard(isHtml ? await htmlToText(text) : text);
}
