/*
 * Translates between plain JavaScript values and the typed values that documents store, in both
 * directions and through nested arrays and maps. The way back isn't an exact mirror: timestamps of
 * either plain form return as a Date.
 */
import type { Fields, Value } from './values';

/**
 * A record with any third key is stored as a map.
 */
const isTimestamp = (value: object): value is { seconds: number; nanoseconds: number } =>
  'seconds' in value && 'nanoseconds' in value && Object.keys(value).length === 2;

/**
 * Cuts off the milliseconds and puts nine digits in their place: 1 and 5000000 give
 * `1970-01-01T00:00:01.005000000Z`.
 */
const formatTimestamp = (seconds: number, nanoseconds: number) =>
  `${new Date(seconds * 1000).toISOString().slice(0, 19)}.${String(nanoseconds).padStart(9, '0')}Z`;

/** Dates and `{ seconds, nanoseconds }` records become timestamps, so that they sort and compare as such. */
export function toValue(plain: unknown): Value {
  if (plain === null || plain === undefined) return { nullValue: null };
  if (typeof plain === 'boolean') return { booleanValue: plain };
  if (typeof plain === 'string') return { stringValue: plain };
  if (typeof plain === 'number') {
    // 3 becomes the integer '3', while 0.5, NaN and 2 ** 53 become doubles.
    return Number.isSafeInteger(plain) ? { integerValue: String(plain) } : { doubleValue: plain };
  }
  if (plain instanceof Date) {
    const ms = plain.getTime();
    // Flooring and the double remainder keep the fraction positive before 1970: -1 ms gives second
    // -1 and 999000000 nanoseconds.
    return { timestampValue: formatTimestamp(Math.floor(ms / 1000), (((ms % 1000) + 1000) % 1000) * 1e6) };
  }
  if (Array.isArray(plain)) return { arrayValue: { values: plain.map(toValue) } };
  if (typeof plain !== 'object') throw new TypeError(`A ${typeof plain} can't be stored in a document`);
  if (isTimestamp(plain)) return { timestampValue: formatTimestamp(plain.seconds, plain.nanoseconds) };
  return { mapValue: { fields: toFields(plain) } };
}

/**
 * Undefined fields are left out here, whereas an undefined array item becomes null and keeps its
 * place.
 */
export const toFields = (plain: object): Fields =>
  Object.fromEntries(
    Object.entries(plain)
      .filter(([, value]) => value !== undefined)
      .map(([name, value]) => [name, toValue(value)]),
  );

function fromValue(value: Value): unknown {
  if (value.integerValue !== undefined) return Number(value.integerValue);
  if (value.doubleValue !== undefined) return Number(value.doubleValue);
  if (value.timestampValue !== undefined) return new Date(value.timestampValue);
  if (value.arrayValue) return (value.arrayValue.values ?? []).map(fromValue);
  if (value.mapValue) return fromFields(value.mapValue.fields ?? {});
  // `??` lets false and the empty string through.
  return value.booleanValue ?? value.stringValue ?? value.referenceValue ?? value.bytesValue ?? null;
}

export const fromFields = (fields: Fields): Record<string, unknown> =>
  Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, fromValue(value)]));
