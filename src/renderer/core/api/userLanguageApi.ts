import type { Language } from '@/i18n';
import { createApiClient } from '@/renderer/core/http';
import { restPath } from '@/renderer/core/paths';

const LOCALES: Record<Language, string> = { DE: 'de_DE', EN: 'en_GB' };

const languagePath = (webUserId: string) => restPath`/v3/users/${webUserId}/settings/language`;

export const languageToLocale = (language: Language): string => LOCALES[language];

export const localeToLanguage = (locale: string | null | undefined): Language | null =>
  (Object.keys(LOCALES) as Language[]).find((language) => LOCALES[language] === locale) ?? null;

/** The language that the user chose in the service's web app. */
export async function getUserLanguage(webUserId: string): Promise<Language | null> {
  const client = await createApiClient();
  const { data } = await client.get<{ language?: string } | undefined>(languagePath(webUserId));
  return localeToLanguage(data?.language);
}

export async function setUserLanguage(webUserId: string, language: Language): Promise<void> {
  const client = await createApiClient();
  await client.put(languagePath(webUserId), { language: languageToLocale(language) });
}
