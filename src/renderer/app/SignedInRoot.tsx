import { useEffect } from 'react';
import { identifyAnalyticsUser } from '@/renderer/core/analytics';
import { setLogMetadata } from '@/renderer/core/logging';
import { CurrentUserProvider, setWebUserId, useAccountFeatureFlags, useAppDispatch } from '@/renderer/store';
import { useSessionFeeds } from './feeds/useSessionFeeds';
import { LoadingScreen } from './LoadingScreen';
import { SignedInRoutes } from './SignedInRoutes';
import { useLanguageSync } from './useLanguageSync';

/** Shows the app as soon as user, plans, kind of PBX and language are known. */
export function SignedInRoot({ userId }: { userId: string }) {
  const { user, plans } = useSessionFeeds(userId);
  const { hasZelPbx } = useAccountFeatureFlags();
  const isLanguageKnown = useLanguageSync(user?.webUserId);
  useSessionIds(userId, user?.masterSipId, user?.webUserId);

  if (!user || !plans || hasZelPbx === null || !isLanguageKnown) return <LoadingScreen />;
  return (
    <CurrentUserProvider user={user} plans={plans}>
      <SignedInRoutes />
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
