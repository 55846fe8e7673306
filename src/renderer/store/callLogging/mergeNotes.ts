/**
 * The text, then the paragraphs that `stored` has got since `base`, so that neither writer loses any. They are told apart
 * by their letters, as the platform may store them with other tags, spaces or quotes than it was sent.
 */
export function mergeNotes(text: string, stored: string, base: string): string {
  const known = new Set([...listParagraphs(base), ...listParagraphs(text)].map(lettersOf));
  const news = listParagraphs(stored).filter((paragraph) => !known.has(lettersOf(paragraph)));
  return text + news.map(({ outerHTML }) => outerHTML).join('');
}

const lettersOf = ({ textContent }: Element) =>
  textContent.normalize('NFKC').replaceAll(/[^\p{L}\p{N}]/gu, '') || textContent.trim();

/** Without the empty ones. */
const listParagraphs = (html: string): Element[] =>
  [...new DOMParser().parseFromString(html, 'text/html').body.children].filter(lettersOf);
