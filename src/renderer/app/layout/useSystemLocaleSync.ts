import { useEffect, useEffectEvent } from 'react';
import { appLogger } from '@/renderer/core/logging';
import { resolveSystemLocale, updateUserLocale, useCurrentUser } from '@/renderer/store';

/** Keeps the language in the user's locale that of the system they work on. */
export function useSystemLocaleSync(): void {
  const user = useCurrentUser();
  const sync = useEffectEvent(async () => {
    try {
      const locale = await resolveSystemLocale(user.locale);
      if (locale !== user.locale) await updateUserLocale(user.id, locale);
    } catch (error) {
      appLogger.warn('Could not update the locale of the user', error);
    }
  });
  useEffect(() => void sync(), []);
}
