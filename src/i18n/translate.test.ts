/*
 * Tests the way from a stored language to a finished text: which language is read, how `t` fills
 * placeholders, how nodes are set into a text, and what appears where a text is missing.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { getInterfaceLanguage, setLanguageSource } from './language';
import { generateTranslationMap, k } from './texts';
import { findTranslation, t, translateWithNodes } from './translate';

const storeLanguage = (language: string) => localStorage.setItem('language', language);

beforeEach(() => {
  // The cases below give English texts, so each test has to start from English, whatever the one
  // before has stored.
  storeLanguage('EN');
  vi.spyOn(console, 'warn').mockImplementation(() => {});
});

describe('interface language', () => {
  // Only the first two letters count, in capitals: "de-AT" becomes "DE", while "fr-FR" becomes
  // "FR", which isn't supported and falls back to "EN". The empty string is a stored value too, so
  // the browser's language isn't asked.
  it.each([
    ['de', 'DE'],
    ['de-AT', 'DE'],
    ['en_GB', 'EN'],
    ['fr-FR', 'EN'],
    ['', 'EN'],
  ])('reads %j as %s', (stored, expected) => {
    storeLanguage(stored);
    expect(getInterfaceLanguage()).toBe(expected);
  });

  it('is taken from elsewhere where there is no local storage', async () => {
    setLanguageSource(() => 'de');
    expect(t(k.global_description_anonymous)).toBe('Unterdrückt');
    // The source is module state, which `beforeEach` doesn't reset. Without this line the tests
    // after it would go on reading German.
    setLanguageSource(() => localStorage.getItem('language') ?? undefined);
  });
});

describe('t', () => {
  it.each([
    ['fills values in order', '%s of %s', ['1', 2], '1 of 2'],
    ['takes digits for a whole number', '%d calls', ['12'], '12 calls'],
    ['ignores surplus values', 'Quit', ['Parlona'], 'Quit'],
    ['leaves out a missing value', 'Hello %s!', [], 'Hello !'],
    ['breaks lines', 'one\\ntwo', [], 'one\ntwo'],
    ['keeps the escapes of an address', 'https://a.example/f%C3%BCr', [], 'https://a.example/f%C3%BCr'],
    ['keeps a text whose number is none', '%d calls', ['many'], '%d calls'],
    ['leaves a percent sign in a value alone', '%s', ['100 %'], '100 %'],
  ])('%s', (_, EN, values, expected) => {
    expect(t({ __key: 'key', EN }, ...values)).toBe(expected);
  });

  it('marks what is missing', () => {
    expect(t(findTranslation('integrations_faqUrl_NOBODY'))).toBe('<missing translation>');
    // `toString` is inherited by every plain object, so a bare `k[key]` would find a function
    // here. The lookup takes own keys only.
    expect(t(findTranslation('toString'))).toBe('<missing translation>');
    expect(t({ __key: 'key', DE: 'nur deutsch' })).toBe('##key##');
    expect(t({ __key: 'key', EN: '' })).toBe('##key##');
  });
});

describe('translateWithNodes', () => {
  it('sets values between the pieces and leaves the rest as written', () => {
    const link = { type: 'a', key: null, props: {} } as never;
    // The one value fills the first gap and the second gets an empty string. Unlike `t`, this
    // function leaves the escaped line break and the percent sign untouched.
    expect(translateWithNodes({ EN: 'See %s or %s.\\n100%' }, link)).toEqual([
      'See ',
      link,
      ' or ',
      '',
      '.\\n100%',
    ]);
    expect(translateWithNodes({ __key: 'key' })).toBe('##key##');
  });
});

it('needs a table for every language', () => {
  expect(() => generateTranslationMap({ EN: {} })).toThrow('Not all supported languages');
});
