const segmenter = new Intl.Segmenter();

/** An emoji is one character to the eye, and several to the computer. */
const firstCharacter = (text: string): string => segmenter.segment(text).containing(0)?.segment ?? '';

/** The first characters of the two parts of a name, in upper case. */
export const initialsOf = ([first, last]: [string, string]): string =>
  (firstCharacter(first) + firstCharacter(last)).toLocaleUpperCase();
