import { useEffect, useState } from 'react';
import { getInterfaceLanguage, type Language } from '@/i18n';
import { getUnsentLanguage, getUserLanguage, setUserLanguage } from '@/renderer/core/api';
import { appLogger } from '@/renderer/core/logging';
import { within } from '@/renderer/core/waiting';
import { whenWritable } from '@/renderer/core/writeGate';

const ANSWER_LIMIT_MS = 3000;

/** The language that the app has to speak; the present one if the server takes too long to tell. */
export function useUserLanguage(webUserId: string | undefined): Language | undefined {
  const [language, setLanguage] = useState<Language>();
  useEffect(() => {
    if (webUserId) void findLanguage(webUserId).then(setLanguage);
  }, [webUserId]);
  return language;
}

async function findLanguage(webUserId: string): Promise<Language> {
  const local = getInterfaceLanguage();
  if (getUnsentLanguage(webUserId) === local) {
    whenWritable()
      .then(() => setUserLanguage(webUserId, local))
      .catch((error) => appLogger.error('Failed to sync language to App Web', error));
    return local;
  }
  // A later answer is left to the next start: the reload would end whatever has begun.
  const remote = await within(ANSWER_LIMIT_MS, getUserLanguage(webUserId)).catch((error) => {
    appLogger.warn('Could not get the language from the server', error);
    return null;
  });
  return remote ?? local;
}
