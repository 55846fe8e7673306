/**
 * Compares two versions of a summary by their text alone, so a change that touches just the tags
 * counts as none.
 */
const plainText = (html: string) => new DOMParser().parseFromString(html, 'text/html').body.textContent ?? '';

/**
 * Keeps just the previous row of the Levenshtein table: "cat" to "cart" ends at 1, for one
 * insertion.
 */
function editDistance(a: string, b: string): number {
  let previous = Array.from({ length: b.length + 1 }, (_, column) => column);
  for (let row = 1; row <= a.length; row++) {
    const current = [row];
    for (let column = 1; column <= b.length; column++) {
      const replaced = previous[column - 1]! + (a[row - 1] === b[column - 1] ? 0 : 1);
      current.push(Math.min(replaced, previous[column]! + 1, current[column - 1]! + 1));
    }
    previous = current;
  }
  return previous[b.length]!;
}

/** How much of an AI summary the user changed, for analytics. */
export function summaryEditMetrics(loaded: string | null, edited: string | null) {
  // An empty string counts as missing too, so a summary deleted whole gives nulls, not its length.
  if (!loaded || !edited) return { summary_character_changed: null, summary_levenshtein_distance: null };
  const [before, after] = [plainText(loaded), plainText(edited)];
  return {
    summary_character_changed: after.length - before.length,
    summary_levenshtein_distance: editDistance(before, after),
  };
}
