import { useEffect } from 'react';
import { useMatch } from 'react-router';
import { getInterfaceLanguage } from '@/i18n';
import { identifyAnalyticsUser } from '@/renderer/core/analytics';
import { setLogMetadata } from '@/renderer/core/logging';
import { routePaths } from '@/renderer/core/paths';
import { CurrentUserProvider, setWebUserId, useAccountFeatureFlags, useAppDispatch } from '@/renderer/store';
import { useSessionFeeds } from './feeds/useSessionFeeds';
import { LanguageSwitch } from './LanguageSwitch';
import { LoadingScreen } from './LoadingScreen';
import { SignedInRoutes } from './SignedInRoutes';
import { useSessionDocuments } from './useSessionDocuments';
import { useUserLanguage } from './useUserLanguage';

/**
 * Shows the app as soon as user, plans, kind of PBX and language are known. For the main view it is enough to know
 * them from the last run; setup waits for the server.
 */
export function SignedInRoot({ userId }: { userId: string }) {
  const { user, plans, isConfirmed, hasCache } = useSessionDocuments(userId);
  const { hasZelPbx } = useAccountFeatureFlags();
  const language = useUserLanguage(user?.webUserId);
  const isMainView = useMatch(`${routePaths.main}/*`) !== null;
  useSessionFeeds(userId, user, plans);
  useSessionIds(userId, user?.masterSipId, user?.webUserId);

  const isKnown = (hasCache && isMainView) || (isConfirmed && language === getInterfaceLanguage());
  if (!user || !plans || hasZelPbx === null || !isKnown) {
    return (
      <>
        <LoadingScreen />
        <LanguageSwitch language={language} />
      </>
    );
  }
  return (
    <CurrentUserProvider user={user} plans={plans}>
      <SignedInRoutes isConfirmed={isConfirmed} language={language} />
    </CurrentUserProvider>
  );
}

/** Tells store, log and analytics who is signed in. */
function useSessionIds(userId: string, accountId: string | undefined, webuserId: string | undefined) {
  const dispatch = useAppDispatch();
  useEffect(() => {
    if (!accountId) return;
    dispatch(setWebUserId(webuserId ?? null));
    setLogMetadata({ userId, accountId, webuserId });
    identifyAnalyticsUser(userId, accountId);
    return () => setLogMetadata({ userId: undefined, accountId: undefined, webuserId: undefined });
  }, [dispatch, userId, accountId, webuserId]);
}
