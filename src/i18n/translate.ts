import type { ReactNode } from 'react';
import { getInterfaceLanguage, type Language, SUPPORTED_LANGUAGES } from './language';
import { translationSourceMap } from './translations';

export type TranslationKey = keyof (typeof translationSourceMap)['EN'];
export type TranslationEntry = { __key: string } & Partial<Record<Language, string>>;

export const MISSING_TRANSLATION_PLACEHOLDER = '<missing translation>';

export function generateTranslationMap(
  sources: Partial<Record<Language, Record<string, string>>>,
): Record<string, TranslationEntry> {
  const map: Record<string, TranslationEntry> = {};
  for (const language of SUPPORTED_LANGUAGES) {
    const table = sources[language];
    if (!table) {
      throw new Error(
        'Not all supported languages seem to have a translation file. Please check the translationSourceMap in src/i18n/translations/index',
      );
    }
    for (const [key, text] of Object.entries(table)) {
      map[key] ??= { __key: key };
      map[key][language] = text;
    }
  }
  return map;
}

export const k = generateTranslationMap(translationSourceMap) as Record<TranslationKey, TranslationEntry>;

/** For keys that are built at run time: nothing when no table has that key. */
export const findTranslation = (key: string): TranslationEntry | undefined =>
  Object.hasOwn(k, key) ? k[key as TranslationKey] : undefined;

export function t(entry: TranslationEntry | undefined, ...values: (string | number)[]): string {
  if (!entry) return MISSING_TRANSLATION_PLACEHOLDER;
  let next = 0;
  return (entry[getInterfaceLanguage()] ?? `##${entry.__key}##`)
    .replaceAll('\\n', '\n')
    .replace(/%[sd]/g, () => String(values[next++]));
}

export function translateWithNodes(entry: TranslationEntry, ...values: ReactNode[]): ReactNode[] | string {
  const text = entry[getInterfaceLanguage()];
  if (!text) return `##${entry.__key}##`;
  return text
    .split('%s')
    .flatMap((piece, index, all) => (index === all.length - 1 ? [piece] : [piece, values[index] || '']));
}
