/** A value as the document database writes it in JSON: exactly one of these is set. */
export interface Value {
  nullValue?: null;
  booleanValue?: boolean;
  integerValue?: string;
  doubleValue?: number | string;
  timestampValue?: string;
  stringValue?: string;
  bytesValue?: string;
  referenceValue?: string;
  geoPointValue?: { latitude?: number; longitude?: number };
  arrayValue?: { values?: Value[] };
  mapValue?: { fields?: Fields };
}
export type Fields = Record<string, Value>;

/**
 * The order of this list is the sort order between kinds: compareValues subtracts positions, so
 * null comes before booleans and strings before bytes. Moving an entry changes how mixed values
 * sort.
 */
const KINDS = [
  'nullValue',
  'booleanValue',
  'integerValue',
  'doubleValue',
  'timestampValue',
  'stringValue',
  'bytesValue',
  'referenceValue',
  'geoPointValue',
  'arrayValue',
  'mapValue',
] as const;

/**
 * Goes by the presence of the key, not by its content, so `{ nullValue: null }` is recognised. A
 * value with no known key counts as null.
 */
const kindOf = (value: Value) => KINDS.find((kind) => kind in value) ?? 'nullValue';

/** Whole and broken numbers sort as one kind. */
const rankOf = (value: Value) => KINDS.indexOf(isNumber(value) ? 'doubleValue' : kindOf(value));

export const isNumber = (value?: Value): value is Value =>
  !!value && ('integerValue' in value || 'doubleValue' in value);
/**
 * A double may also come as a string, which Number turns into a number just like the digits of an
 * integer.
 */
export const toNumber = (value: Value) => Number(value.integerValue ?? value.doubleValue);
export const isSameKind = (a: Value, b: Value) => rankOf(a) === rankOf(b);
export const isSame = (a: Value, b: Value) => compareValues(a, b) === 0;

const order = <T extends string | number | boolean>(a: T, b: T) => (a < b ? -1 : a > b ? 1 : 0);

/**
 * The first pair that differs decides. If there is none, the shorter list comes first: [1, 2]
 * against [1, 2, 0] gives 2 - 3 = -1.
 */
function compareLists<T>(a: T[], b: T[], compare: (x: T, y: T) => number): number {
  for (let i = 0; i < Math.min(a.length, b.length); i++) {
    const result = compare(a[i]!, b[i]!);
    if (result) return result;
  }
  return a.length - b.length;
}

/**
 * NaN equals itself and sorts before all other numbers: NaN against 5 gives 0 - 1 = -1. With
 * `order` alone it would seem equal to everything, as both of its comparisons are false.
 */
const compareNumbers = (a: number, b: number) =>
  Number.isNaN(a) || Number.isNaN(b) ? Number(Number.isNaN(b)) - Number(Number.isNaN(a)) : order(a, b);

/**
 * Strings are compared by their UTF-8 bytes because `<` compares UTF-16 units, which puts
 * characters beyond U+FFFF before those from U+E000 to U+FFFF.
 */
const compareBytes = (a: string | undefined, b: string | undefined, encoding: 'utf8' | 'base64') =>
  Buffer.compare(Buffer.from(a ?? '', encoding), Buffer.from(b ?? '', encoding));

/**
 * Compares segment by segment: `a/b` comes before `a-b/c` since `a` is less than `a-b`, while as
 * plain strings `-` would sort before `/`.
 */
export const comparePaths = (a: string, b: string) => compareLists(a.split('/'), b.split('/'), order);

export function compareValues(a: Value, b: Value): number {
  if (rankOf(a) !== rankOf(b)) return rankOf(a) - rankOf(b);
  switch (kindOf(a)) {
    case 'nullValue':
      return 0;
    case 'booleanValue':
      return order(!!a.booleanValue, !!b.booleanValue);
    // Both labels are needed: an integer and a double share a rank, so `a` and `b` may differ in
    // kind here, and 1 equals 1.0.
    case 'integerValue':
    case 'doubleValue':
      return compareNumbers(toNumber(a), toNumber(b));
    case 'timestampValue':
      return order(a.timestampValue ?? '', b.timestampValue ?? ''); // always UTC with nine decimals
    case 'stringValue':
      return compareBytes(a.stringValue, b.stringValue, 'utf8');
    case 'bytesValue':
      return compareBytes(a.bytesValue, b.bytesValue, 'base64');
    case 'referenceValue':
      return comparePaths(a.referenceValue ?? '', b.referenceValue ?? '');
    case 'geoPointValue':
      return (
        order(a.geoPointValue?.latitude ?? 0, b.geoPointValue?.latitude ?? 0) ||
        order(a.geoPointValue?.longitude ?? 0, b.geoPointValue?.longitude ?? 0)
      );
    case 'arrayValue':
      return compareLists(a.arrayValue?.values ?? [], b.arrayValue?.values ?? [], compareValues);
    case 'mapValue': {
      // Sorting by name makes the result independent of the order in which fields were written.
      // Then {a: 2} comes after {a: 1, b: 0}, as the first pair decides before the lengths do.
      const entries = ({ mapValue }: Value) =>
        Object.entries(mapValue?.fields ?? {}).sort(([x], [y]) => order(x, y));
      return compareLists(
        entries(a),
        entries(b),
        ([x, left], [y, right]) => order(x, y) || compareValues(left, right),
      );
    }
  }
}

/** `a.b` or, for names that are no identifiers, `` `a-b`.c `` */
export const parseFieldPath = (path: string): string[] =>
  [...path.matchAll(/`((?:[^`\\]|\\.)*)`|([^.`]+)/g)].map(
    ([, quoted, plain]) => quoted?.replace(/\\(.)/g, '$1') ?? plain!,
  );

/**
 * Own properties only, so a field called `constructor` isn't found on the prototype. A path that
 * leads through a missing value or one that is no map ends in undefined.
 */
export function readField(fields: Fields | undefined, [name, ...rest]: string[]): Value | undefined {
  const value = fields && Object.hasOwn(fields, name!) ? fields[name!] : undefined;
  return rest.length ? readField(value?.mapValue?.fields, rest) : value;
}

/** Without a value the field is removed. */
export function writeField(fields: Fields, [name, ...rest]: string[], value: Value | undefined): void {
  if (!rest.length) {
    if (value) fields[name!] = value;
    else delete fields[name!];
    return;
  }
  let inner = fields[name!]?.mapValue;
  if (!inner) {
    // Removing something below a missing parent must not create that parent. When there is a value
    // to write, a parent that is no map is replaced by one.
    if (!value) return;
    inner = {};
    fields[name!] = { mapValue: inner };
  }
  inner.fields ??= {};
  writeField(inner.fields, rest, value);
}
