import { useEffect, useState } from 'react';
import { getInterfaceLanguage } from '@/i18n';
import { getUnsentLanguage, getUserLanguage, setUserLanguage } from '@/renderer/core/api';
import { appLogger } from '@/renderer/core/logging';
import { PlatformBridge } from '@/renderer/core/platform';
import { within } from '@/renderer/core/waiting';

const ANSWER_LIMIT_MS = 3000;

/** True once the app is known to speak the user's language, or the server took too long to tell. */
export function useLanguageSync(webUserId: string | undefined): boolean {
  const [isDone, setIsDone] = useState(false);
  useEffect(() => {
    if (!webUserId) return;
    void syncLanguageFromServer(webUserId).then(setIsDone);
  }, [webUserId]);
  return isDone;
}

/** False when the app is about to start anew in another language. */
async function syncLanguageFromServer(webUserId: string): Promise<boolean> {
  const local = getInterfaceLanguage();
  if (getUnsentLanguage(webUserId) === local) {
    setUserLanguage(webUserId, local).catch((error) =>
      appLogger.error('Failed to sync language to App Web', error),
    );
    return true;
  }
  // A later answer is left to the next start: the reload would end whatever has begun, also a call.
  const remote = await within(ANSWER_LIMIT_MS, getUserLanguage(webUserId)).catch((error) => {
    appLogger.warn('Could not get the language from the server', error);
    return null;
  });
  if (!remote || remote === local) return true;
  appLogger.warn(`The language on the server is ${remote}, here it is ${local}. Switching to ${remote}`);
  PlatformBridge.settings.preferredLanguage.apply(remote);
  return false;
}
