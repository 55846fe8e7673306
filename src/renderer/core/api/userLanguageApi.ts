import { isSupportedLanguage, type Language } from '@/i18n';
import { localStore } from '@/shared/localStore';
import { createApiClient } from '../http';
import { restPath } from '../paths';
import { withWriteLimit } from '../withWriteLimit';

const LOCALES: Record<Language, string> = { DE: 'de_DE', EN: 'en_GB' };

const languagePath = (webUserId: string) => restPath`/v3/users/${webUserId}/settings/language`;

const languageToLocale = (language: Language): string => LOCALES[language];

const localeToLanguage = (locale: string | null | undefined): Language | null =>
  (Object.keys(LOCALES) as Language[]).find((language) => LOCALES[language] === locale) ?? null;

/** The language that the user chose in the service's web app. */
export async function getUserLanguage(webUserId: string): Promise<Language | null> {
  const client = await createApiClient();
  const { data } = await client.get<{ language?: string } | undefined>(languagePath(webUserId));
  return localeToLanguage(data?.language);
}

/** The choice is noted until the server has it, or the next start would bring the server's old language back. */
export async function setUserLanguage(webUserId: string, language: Language): Promise<void> {
  localStore.setItem(`unsentLanguage:${webUserId}`, language);
  await withWriteLimit(async () => {
    const client = await createApiClient();
    await client.put(languagePath(webUserId), { language: languageToLocale(language) });
  });
  localStore.removeItem(`unsentLanguage:${webUserId}`);
}

/** The language that the user chose on this computer while the server couldn't be told. */
export function getUnsentLanguage(webUserId: string): Language | null {
  const language = localStore.getItem(`unsentLanguage:${webUserId}`) ?? '';
  return isSupportedLanguage(language) ? language : null;
}
