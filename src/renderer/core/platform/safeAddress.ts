import { isMac, isWindows } from './environment';

const SAFE_PROTOCOLS = ['http:', 'https:', 'mailto:', 'tel:'];

/** Where the operating system sets which programs may notify. */
export function getOsNotificationSettingsUrl(): string | undefined {
  if (isMac()) return 'x-apple.systempreferences:com.apple.preference.notifications';
  return isWindows() ? 'ms-settings:notifications' : undefined;
}

/** What may leave the app for the system's browser, mail or phone program. */
export const isSafeAddress = (address: string) =>
  address === getOsNotificationSettingsUrl() ||
  (URL.canParse(address, globalThis.location?.href) &&
    SAFE_PROTOCOLS.includes(new URL(address, globalThis.location?.href).protocol));

/** Unescaped, a `?` or `,` in a CRM's e-mail field would add recipients and text to the mail. */
export const toMailtoAddress = (email: string) =>
  `mailto:${encodeURIComponent(email.trim()).replace('%40', '@')}`;
