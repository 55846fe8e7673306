import type { ReactNode } from 'react';
import { getInterfaceLanguage } from './language';
import { k, type TranslationEntry, type TranslationKey } from './texts';

const MISSING_TRANSLATION_PLACEHOLDER = '<missing translation>';

/** For keys that are built at run time; `t` turns an absent entry into `MISSING_TRANSLATION_PLACEHOLDER`. */
export const findTranslation = (key: string): TranslationEntry | undefined =>
  Object.hasOwn(k, key) ? k[key as TranslationKey] : undefined;

function textOf(entry: TranslationEntry): string | undefined {
  const language = getInterfaceLanguage();
  if (!entry[language]) console.warn('Missing translation for language and entry', language, entry);
  return entry[language] || undefined;
}

const markerOf = ({ __key }: TranslationEntry) => (__key ? `##${__key}##` : MISSING_TRANSLATION_PLACEHOLDER);

type Value = string | number;

/** Fills `%s` and `%d` in order. Throws on a `%` that begins no conversion, as in the escapes of web addresses. */
function format(text: string, values: Value[]): string {
  let next = 0;
  return text.replace(/%(.?)/gs, (_, conversion) => {
    const value = values[next++] ?? '';
    if (conversion === 's') return String(value);
    const number = conversion === 'd' && value !== '' ? Math.trunc(Number(value)) : Number.NaN;
    if (Number.isNaN(number)) throw new SyntaxError(`Unexpected placeholder %${conversion}`);
    return String(number);
  });
}

/** The entry's text in the interface language, its placeholders filled with the values in order. */
export function t(entry: TranslationEntry | undefined, ...values: Value[]): string {
  if (!entry) {
    console.warn('Missing translation key', entry);
    return MISSING_TRANSLATION_PLACEHOLDER;
  }
  const text = textOf(entry)?.replaceAll('\\n', '\n');
  if (!text) return markerOf(entry);
  try {
    return format(text, values);
  } catch (error) {
    console.warn('Error while formatting translation', text, values, error);
    return text;
  }
}

/** For texts into which a screen sets links or other elements: the pieces in order, to be rendered as children. */
export function translateWithNodes(
  entry: TranslationEntry | undefined,
  ...values: ReactNode[]
): ReactNode[] | string {
  if (!entry) return MISSING_TRANSLATION_PLACEHOLDER;
  const text = textOf(entry);
  if (!text) return markerOf(entry);
  return text.split('%s').flatMap((piece, index) => (index === 0 ? piece : [values[index - 1] || '', piece]));
}
