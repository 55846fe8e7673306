/** A page path without the ids, numbers and names in it: `/main/channels/:id/inbox/number/:id`. */
export const anonymizePath = (path: string) =>
  path
    .replace(/^#/, '')
    .replace(/[?].*$/, '')
    .split('/')
    .map((segment) => (/^[a-z][a-z-]*$/.test(segment) || segment === '' ? segment : ':id'))
    .join('/');

/** A message without the phone numbers in it, in addresses too; longer ids stay as they are. */
export const anonymizeText = (text: string) =>
  text.replace(
    /(?:(?<![\w-])|(?<=%[\dA-F]{2}))(?:\+|%2B)?\(?\d(?:(?:[ ()/-]|%20){0,2}\d){5,14}(?![\w-])/gi,
    ':number',
  );
