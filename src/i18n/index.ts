export { getInterfaceLanguage, isSupportedLanguage, type Language, setLanguageSource } from './language';
export type { TranslationEntry } from './translate';
export { findTranslation, k, t, translateWithNodes } from './translate';
