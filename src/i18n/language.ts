export const SUPPORTED_LANGUAGES = ['DE', 'EN'] as const;
export type Language = (typeof SUPPORTED_LANGUAGES)[number];
export const DEFAULT_LANGUAGE: Language = 'EN';

export const isSupportedLanguage = (language: string): language is Language =>
  SUPPORTED_LANGUAGES.some((supported) => supported === language);

export function getInterfaceLanguage(): Language {
  const stored = globalThis.localStorage?.getItem('language') ?? globalThis.navigator?.language;
  const language = stored?.slice(0, 2).toUpperCase() ?? DEFAULT_LANGUAGE;
  return isSupportedLanguage(language) ? language : DEFAULT_LANGUAGE;
}
