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
 * The user's document and their plan: those of the last run until the server has sent both. Nothing is written before
 * that.
 */
export function useSessionDocuments(userId: string) {
  const [cached] = useState(() => readStartCache(userId));
  const [releaseWrites] = useState(holdWrites);
  const [user, setUser] = useState<User>();
  const [plans, setPlans] = useState<PlanDocument[]>();
  useFeed(() => subscribeToUser(setUser, userId), [userId]);
  useFeed(() => subscribeToPlans(setPlans), [userId]);

  // A plan that can't be read doesn't take the last one away.
  const [lastPlan, setLastPlan] = useState(cached?.plan);
  const plan = plans?.find(({ id }) => id === user?.plan) ?? lastPlan;
  if (plan !== lastPlan) setLastPlan(plan);

  // Everything depends on them, so what has come besides is drawn first: the channels, which dialling waits for.
  const confirmed = useDeferredValue(
    useMemo(() => (user && plans && plan ? { user, plan } : undefined), [user, plans, plan]),
  );
  useEffect(() => {
    if (!confirmed) return;
    releaseWrites();
    writeStartCache(confirmed);
  }, [confirmed, releaseWrites]);

  const known = confirmed ?? cached;
  return { user: known?.user ?? user, plan: known?.plan, isConfirmed: !!confirmed, hasCache: !!cached };
}
