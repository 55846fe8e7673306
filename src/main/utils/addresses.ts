/** An address without its query and route; empty for a text that is none. */
export function toPageAddress(address: string): string {
  if (!URL.canParse(address)) return '';
  const { origin, pathname } = new URL(address);
  return origin + pathname;
}

/** A page without content, from whose origin the front end's local storage can be reached. */
export const toEmptyPage = (appPage: string) => new URL('/empty', appPage).href;

/** What the system's programs may be asked to open. Anything else could start a program or read a file. */
export const isExternalAddress = (address: string) =>
  URL.canParse(address) && ['http:', 'https:', 'mailto:', 'tel:'].includes(new URL(address).protocol);

export const PRODUCT_SCHEMES = ['parlona', 'tavix'];

export const isDeepLink = (text: string) =>
  [...PRODUCT_SCHEMES, 'tel'].some((scheme) => text.toLowerCase().startsWith(`${scheme}:`));
