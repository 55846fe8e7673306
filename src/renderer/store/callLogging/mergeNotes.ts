/**
 * The text, then the lines that `stored` has got since `base`, so that neither writer loses any. They are told apart by
 * their letters, as the platform may store them with other tags, breaks, spaces or quotes than it was sent.
 */
export function mergeNotes(text: string, stored: string, base: string): string {
  const known = `${base}\n${text}`.split(BREAK).map(lettersOf);
  const isNew = (html: string) => !isMadeOf(lettersOf(html), known);
  const news = listBlocks(stored)
    .filter(isNew)
    .flatMap((block) => {
      const lines = listLines(block);
      const newLines = lines.filter(isNew);
      // Somebody else's list stays one.
      return newLines.length === lines.length ? block : newLines.map(toParagraph);
    });
  return text + news.join('');
}

const BREAK = /<(?:br|\/?(?:p|div|ul|ol|li|h\d|tr|pre|blockquote))\b[^>]*>|\n/i;

const parse = (html: string) => new DOMParser().parseFromString(html, 'text/html').body;

/** With the tags closed that a line break has cut in two. */
const toParagraph = (line: string) => `<p>${parse(line).innerHTML}</p>`;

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
