/** The note editor makes a paragraph of every line, so blocks follow each other without a blank line. */
const ONE_BREAK = { leadingLineBreaks: 1, trailingLineBreaks: 1 };
const LINES = ['p', 'h1', 'h2', 'h3', 'h4', 'h5', 'h6'];

export async function htmlToText(html: string): Promise<string> {
  const { convert } = await import('html-to-text');
  const text = convert(html, {
    wordwrap: false,
    selectors: [
      ...LINES.map((selector) => ({ selector, options: { ...ONE_BREAK, uppercase: false } })),
      { selector: 'ul', options: { ...ONE_BREAK, itemPrefix: ' - ' } },
      { selector: 'ol', options: ONE_BREAK },
      { selector: 'a', options: { hideLinkHrefIfSameAsText: true } },
    ],
  });
  return text.trimEnd();
}
