/*
 * Derives the omnibar's parameters from the current URL and the account. The result is memoized on
 * the path, the query string and the account values, so that consumers keep the same object until
 * one of these changes.
 */
import { useMemo } from 'react';
import { useLocation } from 'react-router';
import { useAccountFeatureFlags, useAccountState, useCurrentUser } from '@/renderer/store';
import { type OmnibarParams, resolveOmnibarParams } from './resolveOmnibarParams';

/** What the omnibar was opened for. */
export function useOmnibarParams(): OmnibarParams {
  const { pathname, search } = useLocation();
  const { webUserId } = useCurrentUser();
  const { hasZelPbx } = useAccountFeatureFlags();
  const { channels, channelSettings } = useAccountState();
  return useMemo(() => {
    const account = { webUserId, hasZelPbx, channels, channelSettings };
    return resolveOmnibarParams(new URLSearchParams(search), pathname, account);
  }, [pathname, search, webUserId, hasZelPbx, channels, channelSettings]);
}
