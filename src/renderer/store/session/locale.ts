import { getInterfaceLanguage } from '@/i18n';
import { appLogger } from '@/renderer/core/logging';
import { PlatformBridge } from '@/renderer/core/platform';

/** A language and a region, such as en-GB. */
function isSupportedLocale(locale: string): boolean {
  if (locale.length !== 5) return false;
  if (locale.includes('-')) return true;
  console.warn(`${locale} is not a valid locale (2). Falling back to DEFAULT`);
  return false;
}

/** The locale's region with the language that the interface is shown in. */
function withInterfaceLanguage(locale: string): string {
  const language = getInterfaceLanguage().toLowerCase();
  return locale.length < 2 ? language : language + locale.slice(2).replaceAll('_', '-');
}

const readRegion = (locale: string) => locale.match(/[-_]([a-z]{2})$/i)?.[1]?.toUpperCase();

/** The system's language, which doesn't say where somebody is: the region stays the one that the user has. */
export async function resolveSystemLocale(userLocale = ''): Promise<string> {
  const locale = (await PlatformBridge.settings.getSystemLocale()) || navigator.language;
  const region = readRegion(userLocale);
  return region ? `${new Intl.Locale(locale).language}-${region}` : locale;
}

export function resolveUserLanguage(userLocale = ''): string {
  const locale = withInterfaceLanguage(userLocale);
  const language = isSupportedLocale(locale) ? locale : navigator.language;
  appLogger.info(`User has the following language: ${language}`);
  return language;
}

const REGION_BY_SITE: [RegExp, string][] = [
  [/\.(co\.uk|uk)$/i, 'GB'],
  [/\.de$/i, 'DE'],
];

/** The region that numbers without a country code belong to. */
export function resolveNumberRegion(accountDomain: string | undefined, userLocale: string): string {
  const site = REGION_BY_SITE.find(([pattern]) => pattern.test(accountDomain ?? ''));
  return site?.[1] ?? readRegion(userLocale) ?? 'DE';
}
