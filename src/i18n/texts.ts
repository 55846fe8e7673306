/*
 * Turns one table per language into one table by key, so that a lookup yields an entry with its
 * texts in all languages. The table is built once, when the module loads.
 */
import { type Language, SUPPORTED_LANGUAGES } from './language';
import { translationSourceMap } from './translations';

export type TranslationKey = keyof (typeof translationSourceMap)['EN'];
export type TranslationEntry = { __key?: string } & Partial<Record<Language, string>>;

export function generateTranslationMap(
  sources: Partial<Record<Language, Record<string, string>>>,
): Record<string, TranslationEntry> {
  // An empty table passes, as only a missing one is falsy.
  if (!SUPPORTED_LANGUAGES.every((language) => sources[language])) {
    throw new Error(
      'Not all supported languages seem to have a translation file. Please check the translationSourceMap in src/i18n/translations/index',
    );
  }
  const map: Record<string, TranslationEntry> = {};
  for (const language of SUPPORTED_LANGUAGES) {
    for (const [key, text] of Object.entries(sources[language]!)) {
      // The first language that has a key creates its entry, and later ones add their text: `{
      // __key, DE }` becomes `{ __key, DE, EN }`.
      map[key] ??= { __key: key };
      map[key][language] = text;
    }
  }
  return map;
}

/** Every text of the interface, by key. A build brings this table along: see `build/packedTranslations.ts`. */
export const k = generateTranslationMap(translationSourceMap) as Record<TranslationKey, TranslationEntry>;
