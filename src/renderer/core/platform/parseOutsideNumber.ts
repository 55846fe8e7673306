/** Without `*` and `#`: nothing outside the app may dial a service code such as a call forwarding. */
const PHONE_NUMBER = /^\+?[\d\p{Zs}\p{Pd}()/.]*\d[\d\p{Zs}\p{Pd}()/.]*$/u;
const MAX_LENGTH = 40;

/** The number in a link, a click-to-dial message or a CRM's command; nothing when it may not be dialled. */
export function parseOutsideNumber(text: string): string | undefined {
  const number = decodeOrEmpty(text).trim().replace(/^\(\+/, '+(');
  return number.length <= MAX_LENGTH && PHONE_NUMBER.test(number) ? number : undefined;
}

export function decodeOrEmpty(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return '';
  }
}
