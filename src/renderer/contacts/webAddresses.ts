/** People often leave out the scheme. */
function parseAddress(text: string, defaultScheme: string): URL | null {
  const address = /^[a-z][a-z\d+.-]*:\/\//i.test(text) ? text : `${defaultScheme}://${text}`;
  return text && !/[\s<>]/.test(text) && URL.canParse(address) ? new URL(address) : null;
}

/** CRMs are reached over encrypted connections only. */
export const isHttpsUrl = (text: string): boolean => parseAddress(text, 'https')?.protocol === 'https:';

const COMPLETE_HOST = /(\.(?:[a-z]{2,}|xn--[a-z\d-]+)|^\d+(?:\.\d+){3}|\])$/i;

/** A web or FTP address whose host is complete. */
export function isValidUrl(text: string): boolean {
  const url = parseAddress(text, 'http');
  return !!url && /^(https?|ftp):$/.test(url.protocol) && COMPLETE_HOST.test(url.hostname);
}

/** Addresses come from CRMs too, where anybody may have written them, and a link can do more than open a page. */
export const isWebAddress = (address: string | null): address is string =>
  /^https?:\/\//i.test(address ?? '');
