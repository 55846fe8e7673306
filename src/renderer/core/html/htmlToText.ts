export async function htmlToText(html: string): Promise<string> {
  const { convert } = await import('html-to-text');
  return convert(html, {
    wordwrap: false,
    selectors: [
      { selector: 'ul', options: { itemPrefix: ' - ' } },
      // The note editor wraps each item's text in a paragraph, which would put blank lines between the items.
      { selector: 'li > p', format: 'paragraph', options: { leadingLineBreaks: 1, trailingLineBreaks: 1 } },
    ],
  });
}
