/**
 * The text, then the paragraphs that `stored` has got since `base`, so that neither writer loses any. They are told apart
 * by their words, as the platform may store them with other tags than it was sent.
 */
export function mergeNotes(text: string, stored: string, base: string): string {
  const known = new Set([...listParagraphs(base), ...listParagraphs(text)].map(wordsOf));
  const news = listParagraphs(stored).filter((paragraph) => !known.has(wordsOf(paragraph)));
  return text + news.map(({ outerHTML }) => outerHTML).join('');
}

const wordsOf = ({ textContent }: Element) => textContent.replace(/\s/g, '');

/** Without the empty ones. */
const listParagraphs = (html: string): Element[] =>
  [...new DOMParser().parseFromString(html, 'text/html').body.children].filter(wordsOf);
