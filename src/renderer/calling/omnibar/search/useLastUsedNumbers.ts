import { useEffect, useState } from 'react';
import { lastUsedNumberDb } from '@/renderer/telephony/LastUsedNumberDb';

const NONE: ReadonlyMap<string, string> = new Map();

/** By contact, the number that was used last from this channel. Without the database there are none. */
export function useLastUsedNumbers(channelId: string | undefined): ReadonlyMap<string, string> {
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
