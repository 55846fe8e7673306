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

export const resolveSystemLocale = async (): Promise<string> =>
  (await PlatformBridge.settings.getSystemLocale()) || navigator.language;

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
  return site?.[1] ?? userLocale.match(/[-_]([a-z]{2})$/i)?.[1]?.toUpperCase() ?? 'DE';
}
