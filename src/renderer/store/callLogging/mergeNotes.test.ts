/*
 * Pins down how mergeNotes joins a note written here with the copy a platform stores, by comparing
 * exact HTML. The first cases vary only the stored markup, the last ones pass a fourth argument,
 * the text both sides started from.
 */
import { expect, test } from 'vitest';
import { mergeNotes } from './mergeNotes';

const TEXT = '<p>Slate <b>grey</b></p><ul><li><p>one</p></li><li><p>two</p></li></ul>';

test.each([
  ['as it was sent', TEXT],
  ['with line breaks', '<p>Slate <b>grey</b><br>one<br>two</p>'],
  ['with paragraphs for its list', '<p>Slate grey</p><p>• one</p><p>• two</p>'],
  ['in a frame of its own', `<div class="note">${TEXT}</div>`],
  ['as text', 'Slate grey\none\ntwo'],
])('a note that the platform stores %s is there once, with what somebody else has added', (_how, stored) => {
  expect(mergeNotes(TEXT, stored, '')).toBe(TEXT);
  // Text that is also in the third argument isn't taken for somebody else's addition, so only the
  // new note remains.
  expect(mergeNotes('<p>Moss</p>', stored, stored)).toBe('<p>Moss</p>');
  // The addition lands inside the last list item, yet must come out as a paragraph of its own.
  const added = stored.replace(/two(?=\D*$)/, '$&<br><i>Call</i> back');
  expect(mergeNotes(TEXT, added, '')).toBe(`${TEXT}<p><i>Call</i> back</p>`);
});

test("somebody else's list stays one", () => {
  expect(mergeNotes('<p>Slate</p>', `<p>Slate</p>${TEXT}`, '')).toBe(`<p>Slate</p>${TEXT}`);
});

test.each([
  ['corrected', '<p>Moss</p><p>Call on Monday</p>', '<p>Moss</p><p>Lamps</p><p>Call on Monday</p>'],
  [
    'continued',
    '<p>Moss</p><p>Call on Friday, at noon</p>',
    '<p>Moss</p><p>Lamps</p><p>Call on Friday, at noon</p>',
  ],
  ['deleted', '<p>Moss</p>', '<p>Moss</p><p>Lamps</p>'],
  [
    'split by a line break',
    '<p>Moss</p><p>Call<br>on Friday</p>',
    '<p>Moss</p><p>Call on Friday</p><p>Lamps</p>',
  ],
  ['joined with another', '<p>Moss Call on Friday</p>', '<p>Moss</p><p>Call on Friday</p><p>Lamps</p>'],
])('a line that has been %s elsewhere', (_how, stored, merged) => {
  // Only Lamps is new here, so a changed Friday line must come from the stored side, while one
  // merely split or joined keeps this form.
  const base = '<p>Moss</p><p>Call on Friday</p>';
  expect(mergeNotes(`${base}<p>Lamps</p>`, stored, '', base)).toBe(merged);
});
