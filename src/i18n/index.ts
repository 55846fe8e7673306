export { getInterfaceLanguage, isSupportedLanguage, type Language, setLanguageSource } from './language';
export { k, type TranslationEntry } from './texts';
export { findTranslation, t, translateWithNodes } from './translate';
