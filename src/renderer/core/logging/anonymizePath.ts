/** A page path without the ids, numbers and names in it: `/main/channels/:id/inbox/number/:id`. */
export const anonymizePath = (path: string) =>
  path
    .replace(/^#/, '')
    .replace(/[?].*$/, '')
    .split('/')
    .map((segment) => (/^[a-z][a-z-]*$/.test(segment) || segment === '' ? segment : ':id'))
    .join('/');
