/** The first characters of the two parts of a name, in upper case. */
export const initialsOf = ([first, last]: [string, string]): string =>
  (first.charAt(0) + last.charAt(0)).toLocaleUpperCase();
