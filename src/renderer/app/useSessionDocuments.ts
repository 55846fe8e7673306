import { useDeferredValue, useEffect, useMemo, useState } from 'react';
import { holdWrites } from '@/renderer/core/writeGate';
import type { PlanDocument } from '@/renderer/data';
import {
  readStartCache,
  subscribeToPlans,
  subscribeToUser,
  type User,
  writeStartCache,
} from '@/renderer/store';
import { useFeed } from './feeds/useFeed';

/**
 * The user's document and the plans: those of the last run until the server has sent both. Nothing is written before
 * that.
 */
export function useSessionDocuments(userId: string) {
  const [cached] = useState(() => readStartCache(userId));
  const [releaseWrites] = useState(holdWrites);
  const [user, setUser] = useState<User>();
  const [plans, setPlans] = useState<PlanDocument[]>();
  useFeed(() => subscribeToUser(setUser, userId), [userId]);
  useFeed(() => subscribeToPlans(setPlans), [userId]);

  // Everything depends on them, so what has come besides is drawn first: the channels, which dialling waits for.
  const confirmed = useDeferredValue(useMemo(() => user && plans && { user, plans }, [user, plans]));
  useEffect(() => {
    if (!confirmed) return;
    releaseWrites();
    writeStartCache(confirmed);
  }, [confirmed, releaseWrites]);

  return { ...(confirmed ?? cached ?? { user, plans }), isConfirmed: !!confirmed, hasCache: !!cached };
}
