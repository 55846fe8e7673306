/** The text's own paragraphs, then those that `stored` has got since `base`, so that neither writer loses any. */
export function mergeNotes(text: string, stored: string, base: string): string {
  const known = new Set([...listParagraphs(base), ...listParagraphs(text)]);
  const news = listParagraphs(stored).filter((paragraph) => !known.has(paragraph));
  return text + news.join('');
}

/** Without the empty ones. */
const listParagraphs = (html: string): string[] =>
  [...new DOMParser().parseFromString(html, 'text/html').body.children]
    .filter(({ textContent }) => textContent)
    .map(({ outerHTML }) => outerHTML);
