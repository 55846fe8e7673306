import { useDeferredValue, useEffect, useState } from 'react';
import { lastUsedNumberDb } from '@/renderer/telephony/LastUsedNumberDb';

const NONE: ReadonlyMap<string, string> = new Map();

/** By contact, the number that was used last from this channel. Without the database there are none. */
export function useLastUsedNumbers(senderChannelId: string | undefined): ReadonlyMap<string, string> {
  // The sender is drawn before the database client is loaded.
  const channelId = useDeferredValue(senderChannelId);
  const [numbers, setNumbers] = useState(NONE);
  useEffect(() => {
    if (!channelId) return;
    let isCurrent = true;
    lastUsedNumberDb.getByChannelId(channelId).then(
      (found) => isCurrent && setNumbers(found),
      () => isCurrent && setNumbers(NONE),
    );
    return () => {
      isCurrent = false;
    };
  }, [channelId]);
  return numbers;
}
