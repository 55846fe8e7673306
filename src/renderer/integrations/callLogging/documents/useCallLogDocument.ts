import { useEffect, useState } from 'react';
import type { CallLogDocument } from '@/renderer/data';
import { type CallLogIdentifier, subscribeToCallLogDocument } from '@/renderer/store';

type Snapshot = { sessionId: string; callLog?: CallLogDocument };

/** A call's log, live. One that doesn't exist yet reads as empty; an invalid one keeps the last valid one. */
export function useCallLogDocument({ accountId, channelId, sessionId }: CallLogIdentifier) {
  const [snapshot, setSnapshot] = useState<Snapshot>();

  useEffect(() => {
    if (!accountId || !channelId || !sessionId) return;
    return subscribeToCallLogDocument(
      { accountId, channelId, sessionId },
      (callLog) => setSnapshot({ sessionId, callLog }),
      () => setSnapshot((last) => (last?.sessionId === sessionId ? last : { sessionId })),
    );
  }, [accountId, channelId, sessionId]);

  const isLoading = snapshot?.sessionId !== sessionId;
  return { isLoading, callLog: isLoading ? undefined : snapshot?.callLog };
}
