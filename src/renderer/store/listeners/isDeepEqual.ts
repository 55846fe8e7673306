/** For plain data, as documents and messages carry it. */
export function isDeepEqual(a: unknown, b: unknown): boolean {
  // Object.is counts NaN as equal to itself, but 0 and -0 as different.
  if (Object.is(a, b)) return true;
  if (typeof a !== 'object' || typeof b !== 'object' || !a || !b || Array.isArray(a) !== Array.isArray(b)) {
    return false;
  }
  const keys = Object.keys(a);
  // Without hasOwn, { x: undefined } and { y: undefined } would pass as equal.
  return (
    keys.length === Object.keys(b).length &&
    keys.every(
      (key) => Object.hasOwn(b, key) && isDeepEqual(a[key as keyof typeof a], b[key as keyof typeof b]),
    )
  );
}
