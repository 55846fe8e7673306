/*
 * Decides when a signed-in user gets to see the app. Hooks bring in documents, flags and language,
 * two flags that only ever turn true are set from them during rendering, and these choose between
 * hand-over screen, loading screen and routes. The language switch is mounted beside the loading
 * screen too, since a wrong language can be what keeps the app shut.
 */
import { useEffect, useState } from 'react';
import { useMatch } from 'react-router';
import { getInterfaceLanguage } from '@/i18n';
import { identifyAnalyticsUser } from '@/renderer/core/analytics';
import { HAND_OVER_PATH } from '@/renderer/core/auth';
import { setLogMetadata } from '@/renderer/core/logging';
import { routePaths } from '@/renderer/core/paths';
import { CurrentUserProvider, setWebUserId, useAccountFeatureFlags, useAppDispatch } from '@/renderer/store';
import { MultiCallStateProvider } from '@/renderer/telephony/react';
import { useSessionFeeds } from './feeds/useSessionFeeds';
import { LanguageSwitch } from './LanguageSwitch';
import { LoadingScreen } from './LoadingScreen';
import { HandOverScreen } from './login/HandOverScreen';
import { SignedInRoutes } from './SignedInRoutes';
import { CallUpkeep } from './upkeep/CallUpkeep';
import { useSessionDocuments } from './useSessionDocuments';
import { useUserLanguage } from './useUserLanguage';

/**
 * Shows the app as soon as user, plan, kind of PBX and language are known. For the main view it is enough to know them
 * from the last run; setup waits for the server. What is open stays open, whatever becomes of them: calls run here.
 */
export function SignedInRoot({ userId }: { userId: string }) {
  const { user, plan, isConfirmed, hasCache } = useSessionDocuments(userId);
  const { hasZelPbx } = useAccountFeatureFlags();
  const language = useUserLanguage(user?.webUserId);
  const isMainView = useMatch(`${routePaths.main}/*`) !== null;
  const isHandOver = useMatch(HAND_OVER_PATH) !== null;
  // Called before the early returns, so the feeds already run while the loading screen shows.
  useSessionFeeds(userId, user, plan);
  useSessionIds(userId, user?.masterSipId, user?.webUserId);

  const [isOpen, setIsOpen] = useState(false);
  const [hasShownMainView, setHasShownMainView] = useState(false);
  // With a cache and an address in the main view this is true at once, even in the wrong language.
  // On a setup address the same cache doesn't count: the server's confirmation and the matching
  // language are both needed.
  const isKnown = (hasCache && isMainView) || (isConfirmed && language === getInterfaceLanguage());
  // Setting state during rendering makes React render again before it shows anything; the check of
  // isOpen keeps that from looping. Null means the kind of PBX is still unknown, while false is an
  // answer.
  if (!isOpen && !isHandOver && user && plan && hasZelPbx !== null && isKnown) setIsOpen(true);
  // Stays true after the user leaves the main view, so the call state and its upkeep aren't taken
  // down by a change of route.
  if (!hasShownMainView && isOpen && isMainView) setHasShownMainView(true);

  if (isHandOver && !isOpen) return <HandOverScreen />;
  if (!isOpen || !user || !plan) {
    return (
      <>
        <LoadingScreen />
        <LanguageSwitch language={language} />
      </>
    );
  }
  return (
    <CurrentUserProvider user={user} plan={plan}>
      <MultiCallStateProvider isStarted={hasShownMainView}>
        <SignedInRoutes isConfirmed={isConfirmed} />
        {hasShownMainView && <CallUpkeep />}
        <LanguageSwitch language={language} />
      </MultiCallStateProvider>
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
    // Runs before each change of an id as well as at the end, so that later log entries don't
    // carry the former ids.
    return () => setLogMetadata({ userId: undefined, accountId: undefined, webuserId: undefined });
  }, [dispatch, userId, accountId, webuserId]);
}
