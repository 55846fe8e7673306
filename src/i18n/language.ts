import { localStore } from '@/shared/localStore';

export const SUPPORTED_LANGUAGES = ['DE', 'EN'] as const;
export type Language = (typeof SUPPORTED_LANGUAGES)[number];
const DEFAULT_LANGUAGE: Language = 'EN';

export const isSupportedLanguage = (language: string): language is Language =>
  SUPPORTED_LANGUAGES.some((supported) => supported === language);

let readLanguage = (): string | undefined =>
  localStore.getItem('language') ?? (globalThis as { navigator?: { language: string } }).navigator?.language;

/** Pages know the user's choice themselves. The desktop shell and workers have no local storage and say here where to look. */
export const setLanguageSource = (source: () => string | undefined) => {
  readLanguage = source;
};

export function getInterfaceLanguage(): Language {
  const language = (readLanguage() ?? '').slice(0, 2).toUpperCase();
  return isSupportedLanguage(language) ? language : DEFAULT_LANGUAGE;
}
