/*
 * Joins both language tables; each `satisfies` demands the other's keys, so a gap fails type
 * checking.
 */
import de from './de.json';
import en from './en.json';

export const translationSourceMap = {
  EN: en satisfies Record<keyof typeof de, string>,
  DE: de satisfies Record<keyof typeof en, string>,
};
