/*
 * Finds contacts by the beginnings of words or by a run of digits, and returns the texts cut into
 * marked and unmarked pieces. `searchContacts` first decides whether the query is a number. Words
 * go through `fieldsOf` and `mark`, digits through `markNumber`, and the highlights' scores add up
 * to the contact's score.
 */
import type { DorixContact, DorixContactSearchResult } from '@/renderer/data';

type Highlight = DorixContactSearchResult['highlights'][number];
interface Field {
  path: string;
  text: string;
  weight: number;
}

const LIMIT = 50;
/**
 * NFD splits a letter from its accent and the accent is dropped, so "Böhm" and "bohm" both become
 * "bohm".
 */
const fold = (text: string) => text.toLowerCase().normalize('NFD').replace(/\p{M}/gu, '');

const fieldsOf = ({ name, firstName, lastName, organization, email }: DorixContact): Field[] =>
  [
    { path: 'name', text: name ?? [firstName, lastName].filter(Boolean).join(' '), weight: 4 },
    { path: 'organization', text: organization ?? '', weight: 2 },
    { path: 'email', text: email ?? '', weight: 1 },
  ].filter(({ text }) => text);

/** The field in pieces, the found ones marked; nothing when no word begins with what is wanted. */
function mark({ path, text, weight }: Field, wanted: string[]): Highlight | undefined {
  // The lookbehind cuts after each separator and keeps it, so the pieces joined give the field
  // again: "Anna Böhm" becomes "Anna " and "Böhm".
  const pieces = text.split(/(?<=[\s.@-])/);
  const texts = pieces.flatMap((piece) => {
    // The longest fitting word wins: with "an" and "anna" wanted, all four letters of "Anna" are
    // marked.
    const word = wanted.filter((each) => fold(piece).startsWith(each)).sort((a, b) => b.length - a.length)[0];
    if (!word) return [{ value: piece, type: 'text' }];
    const rest = piece.slice(word.length);
    return [
      { value: piece.slice(0, word.length), type: 'hit' },
      ...(rest ? [{ value: rest, type: 'text' }] : []),
    ];
  });
  const hits = texts.filter(({ type }) => type === 'hit').length;
  return hits ? { path, texts, score: weight * hits } : undefined;
}

/** Numbers are compared as typed: with or without the country's code, blanks anywhere. */
function markNumber(
  { e164, localized }: DorixContact['phoneNumbers'][number],
  digits: string,
): Highlight | undefined {
  const shown = localized.replace(' ', '');
  // Where each digit stands in the shown text, so that a match among the bare digits can be
  // carried back. In "+44161 496 0003" the digits 44161 start at index 0 of `places`, which gives
  // the slice from 1 to 6 and leaves the plus unmarked.
  const places = [...shown.matchAll(/\d/g)].map(({ index }) => index);
  const start = places
    .map((place) => shown[place])
    .join('')
    .indexOf(digits);
  // A match in the E.164 form alone has no place in the shown text, so the whole number is marked
  // then.
  if (start < 0 && !e164.includes(digits)) return undefined;
  const from = start < 0 ? 0 : places[start]!;
  const to = start < 0 ? shown.length : places[start + digits.length - 1]! + 1;
  const texts = [
    { value: shown.slice(0, from), type: 'text' },
    { value: shown.slice(from, to), type: 'hit' },
    { value: shown.slice(to), type: 'text' },
  ];
  return { path: 'phoneNumbers.localized', texts: texts.filter(({ value }) => value), score: 3 };
}

/** Every word must be found; the best match comes first. */
export function searchContacts(contacts: readonly DorixContact[], query: string): DorixContactSearchResult[] {
  const wanted = [...new Set(fold(query).split(/\s+/).filter(Boolean))];
  // A leading 00 is dropped, so "0049 30" becomes 4930 and is found in an E.164 number. A query of
  // signs without digits gives an empty text and is searched as words.
  const digits = /^[\d\s+()/-]{3,}$/.test(query) ? query.replace(/\D/g, '').replace(/^00/, '') : '';
  if (!wanted.length) return [];
  const results = contacts.flatMap((item): DorixContactSearchResult[] => {
    const found = fold(
      fieldsOf(item)
        .map(({ text }) => text)
        .join(' '),
    ).split(/[\s.@-]+/);
    // Before anything is marked: somebody may paste a whole page of words.
    const hasAll = digits || wanted.every((word) => found.some((each) => each.startsWith(word)));
    if (!hasAll) return [];
    const highlights = digits
      ? item.phoneNumbers.flatMap((number) => markNumber(number, digits) ?? [])
      : fieldsOf(item).flatMap((field) => mark(field, wanted) ?? []);
    // A search for digits skips the check of words above, so contacts without a fitting number
    // drop out here.
    if (!highlights.length) return [];
    const score = highlights.reduce((sum, highlight) => sum + highlight.score, 0);
    return [{ score, highlights, item, searchVersion: 'search_v4', ranking: 0 }];
  });
  // `ranking` can only be set after sorting and cutting; until then it is 0. Equal scores keep the
  // order of `contacts`.
  return results
    .sort((a, b) => b.score - a.score)
    .slice(0, LIMIT)
    .map((result, ranking) => ({ ...result, ranking }));
}
