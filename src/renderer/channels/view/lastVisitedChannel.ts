/*
 * Remembers one channel route id per account in the local store. The hook writes it after the
 * first render and whenever account or route changes; the reader falls back to the personal
 * channel if nothing can be read.
 */
import { useEffect } from 'react';
import { appLogger } from '@/renderer/core/logging';
import { PERSONAL_CHANNEL_ROUTE_ID } from '@/renderer/core/paths';
import { localStore } from '@/shared/localStore';

const lastVisitedChannelKey = (accountId: string) => `last-visited-channel-id:${accountId}` as const;

/** Its id in a route; the personal channel's when none is known. */
export function readLastVisitedChannel(accountId: string): string {
  const key = lastVisitedChannelKey(accountId);
  try {
    // An empty stored string counts as missing too, which `??` would let through.
    return localStore.getItem(key) || PERSONAL_CHANNEL_ROUTE_ID;
  } catch (error) {
    appLogger.warn(`Error getting localStorage value for ${key}`, error);
    return PERSONAL_CHANNEL_ROUTE_ID;
  }
}

export function useRememberLastVisitedChannel(accountId: string, routeId: string): void {
  useEffect(() => {
    const key = lastVisitedChannelKey(accountId);
    try {
      localStore.setItem(key, routeId);
    } catch (error) {
      appLogger.warn(`Error setting localStorage value for ${key}`, error);
    }
  }, [accountId, routeId]);
}
