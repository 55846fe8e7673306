/** The text's own paragraphs, then those that `stored` has got since `base`, so that neither writer loses any. */
export function mergeNotes(text: string, stored: string, base: string): string {
  const known = new Set([...listParagraphs(base), ...listParagraphs(text)]);
  const news = listParagraphs(stored).filter((paragraph) => !known.has(paragraph));
  return text + news.join('');
}

/** Makes the change from `base` to `text` in a note that doesn't have it. Any other comes back as it is. */
export function repeatChange(stored: string, base: string, text: string): string {
  const before = listParagraphs(base);
  const after = listParagraphs(text);
  const paragraphs = listBlocks(stored);
  const missing = after.filter((each) => !before.includes(each) && !paragraphs.includes(each));
  if (missing.length === 0) return stored;
  const isReplaced = (paragraph: string) => before.includes(paragraph) && !after.includes(paragraph);
  return [...paragraphs.filter((each) => !isReplaced(each)), ...missing].join('');
}

const parse = (html: string) => [...new DOMParser().parseFromString(html, 'text/html').body.children];
const listBlocks = (html: string): string[] => parse(html).map(({ outerHTML }) => outerHTML);

/** Without the empty ones. */
const listParagraphs = (html: string): string[] =>
  parse(html)
    .filter(({ textContent }) => textContent)
    .map(({ outerHTML }) => outerHTML);
