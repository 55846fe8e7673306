import type { CurrentUser } from '@/renderer/store';

type User = Pick<CurrentUser, 'getPlan' | 'usedQuotas' | 'hasCallSummary' | 'hasCallTranscription'>;

const usesCallBoosts = (user: User): boolean => user.hasCallSummary || user.hasCallTranscription;

function isUsedUp(user: User): boolean {
  const quota = user.getPlan().quotas?.find(({ grant }) => grant === 'CALL_BOOSTS');
  return !!quota && (user.usedQuotas?.CALL_BOOSTS ?? 0) >= quota.limit;
}

/** Whether the AI works on the user's next call. A plan without a quota has no limit. */
export const canUseCallBoosts = (user: User): boolean => usesCallBoosts(user) && !isUsedUp(user);

export const isCallBoostsQuotaExhausted = (user: User): boolean => usesCallBoosts(user) && isUsedUp(user);
