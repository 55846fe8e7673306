import { useEffect } from 'react';
import { holdInThisWindow } from '@/renderer/core/windowLocks';
import { hasChangesToLose, hasFormToLose, isReviewingCall, useAppSelector } from '@/renderer/store';
import { useMultiCall } from '@/renderer/telephony/react';
import { useReloadQuestion } from '@/renderer/ui';

/**
 * Whether this window has a call or unsaved text, which the end of the login would cut off. The others know it too, and
 * the browser asks before it closes a page with such a text.
 */
export function useWindowAtWork(): boolean {
  const { isInCall } = useMultiCall();
  const isReviewing = useAppSelector(isReviewingCall);
  const hasCall = isInCall || isReviewing;
  useEffect(() => (hasCall ? holdInThisWindow('window-at-work') : undefined), [hasCall]);
  const hasText = useAppSelector((state) => hasChangesToLose(state) || hasFormToLose(state));
  useReloadQuestion(hasText);
  return hasCall || hasText;
}
