/** The text's own paragraphs, then those that `stored` has got since `base`, so that neither writer loses any. */
export function mergeNotes(text: string, stored: string, base: string): string {
  const known = new Set([...listParagraphs(base), ...listParagraphs(text)]);
  const news = listParagraphs(stored).filter((paragraph) => !known.has(paragraph));
  return text + news.join('');
}

/**
 * Makes the change from `base` to `text` in a note that lacks what it has added: each new paragraph comes behind the one
 * that it follows in `text`. Any other note comes back as it is.
 */
export function repeatChange(stored: string, base: string, text: string): string {
  const before = listParagraphs(base);
  const after = listParagraphs(text);
  const present = listBlocks(stored);
  const isMissing = (paragraph: string) => !before.includes(paragraph) && !present.includes(paragraph);
  if (!after.some(isMissing)) return stored;
  const isTakenOut = (paragraph: string) => before.includes(paragraph) && !after.includes(paragraph);
  const changed = present.filter((paragraph) => !isTakenOut(paragraph));
  let place = 0;
  for (const paragraph of after) {
    if (isMissing(paragraph)) changed.splice(place++, 0, paragraph);
    // One that isn't there any more has most likely been corrected.
    else place = changed.indexOf(paragraph) + 1 || place + 1;
  }
  return changed.join('');
}

const parse = (html: string) => [...new DOMParser().parseFromString(html, 'text/html').body.children];
const listBlocks = (html: string): string[] => parse(html).map(({ outerHTML }) => outerHTML);

/** Without the empty ones. */
const listParagraphs = (html: string): string[] =>
  parse(html)
    .filter(({ textContent }) => textContent)
    .map(({ outerHTML }) => outerHTML);
