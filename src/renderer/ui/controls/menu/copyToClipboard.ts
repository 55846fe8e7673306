import { PlatformBridge } from '@/renderer/core/platform';

/** Copies plain text, or with `isHtml` the text of a rich-text note. */
export async function copyToClipboard(text: string, isHtml = false): Promise<void> {
  PlatformBridge.writeToClipboard(isHtml ? await toPlainText(text) : text);
}

async function toPlainText(html: string): Promise<string> {
  const { convert } = await import('html-to-text');
  return convert(html, { wordwrap: false, selectors: [{ selector: 'ul', options: { itemPrefix: ' - ' } }] });
}
