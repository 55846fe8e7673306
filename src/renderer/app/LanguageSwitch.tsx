import { useEffect, useEffectEvent } from 'react';
import { getInterfaceLanguage, type Language } from '@/i18n';
import { appLogger } from '@/renderer/core/logging';
import { PlatformBridge } from '@/renderer/core/platform';
import { useMultiCall } from '@/renderer/telephony/react';

/** Starts the app anew when it speaks another language; with a call under way that is left to the next start. */
export function LanguageSwitch({ language }: { language: Language | undefined }) {
  const { activeCall } = useMultiCall();
  const switchTo = useEffectEvent((remote: Language) => {
    const local = getInterfaceLanguage();
    if (remote === local || activeCall) return;
    appLogger.warn(`The language on the server is ${remote}, here it is ${local}. Switching to ${remote}`);
    PlatformBridge.settings.preferredLanguage.apply(remote);
  });
  useEffect(() => {
    if (language) switchTo(language);
  }, [language]);
  return null;
}
