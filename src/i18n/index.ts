export { getInterfaceLanguage, isSupportedLanguage, type Language, setLanguageSource } from './language';
export type { TranslationEntry, TranslationKey } from './translate';
export { findTranslation, k, MISSING_TRANSLATION_PLACEHOLDER, t, translateWithNodes } from './translate';
