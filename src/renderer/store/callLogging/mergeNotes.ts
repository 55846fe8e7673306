/**
 * The text, then the lines of `stored` that its author hasn't `seen`, so that neither writer loses any. They are told
 * apart by their letters, as the platform may store them with other tags, breaks, spaces or quotes than it was sent.
 *
 * `base` is the stored note that a text began with which is saved only at its end: what has been changed or deleted there
 * since goes from the text too. A text that is saved as it is typed has none, as it changes the stored note itself.
 */
export function mergeNotes(text: string, stored: string, seen: string, base = ''): string {
  if (!stored) return text;
  const known = `${base}\n${seen}\n${text}`.split(BREAK).map(lettersOf);
  const isKnown = (html: string) => isMadeOf(lettersOf(html), known);
  const parts = listBlocks(stored).flatMap((block) => {
    const lines = listLines(block);
    // Somebody else's list stays one.
    return isKnown(block) || !lines.some(isKnown) ? block : lines.map(toParagraph);
  });
  const news = parts.filter((part) => !isKnown(part));
  const current = base ? dropLines(text, base, parts.filter(isKnown)) : text;
  return current + news.join('');
}

const BREAK = /<(?:br|\/?(?:p|div|ul|ol|li|h\d|tr|pre|blockquote))\b[^>]*>|\n/i;

const parse = (html: string) => new DOMParser().parseFromString(html, 'text/html').body;

/** With the tags closed that a line break has cut in two. */
const toParagraph = (line: string) => `<p>${parse(line).innerHTML}</p>`;

/** Takes out each line of `base` that is in none of the `kept` parts, not even joined with others. */
function dropLines(text: string, base: string, kept: string[]): string {
  const keptLetters = kept.map(lettersOf).join('');
  const baseLines = listLines(base).map(lettersOf);
  const isGone = (line: string) => {
    const letters = lettersOf(line);
    return baseLines.includes(letters) && !keptLetters.includes(letters);
  };
  const body = parse(text);
  for (const block of body.querySelectorAll('p, li, ul, ol, pre, blockquote')) {
    const lines = listLines(block.innerHTML);
    if (lines.length > 0 && lines.every(isGone)) block.remove();
  }
  return body.innerHTML;
}

/** Paragraphs and lists, or the lines of a text without any. */
const listBlocks = (html: string): string[] =>
  html.trimStart().search(BREAK) === 0
    ? [...parse(html).children].map(({ outerHTML }) => outerHTML)
    : listLines(html).map(toParagraph);

const listLines = (html: string): string[] => html.split(BREAK).filter(lettersOf);

function lettersOf(html: string): string {
  // This runs with each keystroke, and a parser for each line would slow that down.
  const text = /[<&]/.test(html) ? parse(html).textContent : html;
  return text.normalize('NFKC').replaceAll(/[^\p{L}\p{N}]/gu, '') || text.trim();
}

/** The platform may have joined several lines. */
function isMadeOf(letters: string, lines: string[]): boolean {
  const ends = new Set([0]);
  for (const end of ends)
    for (const line of lines) if (letters.startsWith(line, end)) ends.add(end + line.length);
  return ends.has(letters.length);
}
