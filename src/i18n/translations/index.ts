import de from './de.json';
import en from './en.json';

export const translationSourceMap = { EN: en, DE: de };
