import { expect, test } from 'vitest';
import { repeatChange } from './mergeNotes';

const toNote = (lines: string) =>
  lines
    .split(' ')
    .map((line) => `<p>${line}</p>`)
    .join('');

test.each([
  ['a corrected line keeps its place', 'a B c', 'a b c d', 'a B c d'],
  [
    'a new line comes behind the one before it, though that has been corrected',
    'a b c d',
    'a b C',
    'a b C d',
  ],
  ['one that both have corrected stands there in both ways', 'a X c', 'a Y c', 'a X Y c'],
  ['words that were typed twice stay so', 'a b c yes yes', 'a b c d', 'a b c yes yes d'],
  ['a line that was only taken out stays away from nobody', 'a c', 'a b c d', 'a b c d'],
])('of two changes of one note: %s', (_, text, stored, expected) => {
  expect(repeatChange(toNote(stored), toNote('a b c'), toNote(text))).toBe(toNote(expected));
});
