import de from './de.json';
import en from './en.json';

/** A build packs these tables into one; `build/packedTranslations.ts` names the languages too. */
export const translationSourceMap = {
  EN: en satisfies Record<keyof typeof de, string>,
  DE: de satisfies Record<keyof typeof en, string>,
};
