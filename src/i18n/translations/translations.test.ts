/*
 * Checks the translation tables themselves: same sorted keys, matching placeholders, and no stray
 * characters.
 */
import { expect, it } from 'vitest';
import { translationSourceMap } from '.';

const { EN, DE } = translationSourceMap;
const keys = Object.keys(EN) as (keyof typeof EN)[];
/**
 * `match` gives null for a text without placeholders, hence the empty list.
 */
const placeholders = (text: string) => text.match(/%[sd]/g) ?? [];

it('has the same keys in both languages, in order', () => {
  expect(keys).toEqual([...keys].sort());
  expect(Object.keys(DE)).toEqual(keys);
});

it('takes the same values in both languages', () => {
  // The English menu item leaves the product's name out.
  const different = keys.filter((key) => `${placeholders(EN[key])}` !== `${placeholders(DE[key])}`);
  // Placeholders are compared in order, since values are filled in by position: "%s,%d" differs
  // from "%d,%s".
  expect(different).toEqual(['appMenu_contextButton_quit']);
});

it('has no empty text, no real line break, and percent signs only as placeholders or in addresses', () => {
  for (const text of [...Object.values(EN), ...Object.values(DE)]) {
    // The `+` also rejects an empty text.
    expect(text).toMatch(/^[^\t\n]+$/);
    if (!text.startsWith('https://')) expect(text.replace(/%[sd]/g, '')).not.toContain('%');
  }
});
