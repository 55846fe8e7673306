import de from './de.json';
import en from './en.json';

/** A build packs these tables into one; `build/packedTranslations.ts` names the languages too. */
export const translationSourceMap = { EN: en, DE: de };
