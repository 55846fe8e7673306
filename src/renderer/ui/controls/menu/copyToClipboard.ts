import { convert } from 'html-to-text';
import { PlatformBridge } from '@/renderer/core/platform';

/** Copies plain text, or with `isHtml` the text of a rich-text note. */
export function copyToClipboard(text: string, isHtml = false): void {
  PlatformBridge.writeToClipboard(isHtml ? htmlToPlainText(text) : text);
}

const htmlToPlainText = (html: string) =>
  convert(html, { wordwrap: false, selectors: [{ selector: 'ul', options: { itemPrefix: ' - ' } }] });
