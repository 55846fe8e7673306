const SAFE_PROTOCOLS = ['http:', 'https:', 'mailto:', 'tel:'];

/** What may leave the app for the system's browser, mail or phone program. */
export const isSafeAddress = (address: string) =>
  URL.canParse(address, globalThis.location?.href) &&
  SAFE_PROTOCOLS.includes(new URL(address, globalThis.location?.href).protocol);

/** Unescaped, a `?` or `,` in a CRM's e-mail field would add recipients and text to the mail. */
export const toMailtoAddress = (email: string) =>
  `mailto:${encodeURIComponent(email.trim()).replace('%40', '@')}`;
