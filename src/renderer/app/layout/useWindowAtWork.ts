import { useEffect } from 'react';
import { holdInThisWindow } from '@/renderer/core/windowLocks';
import { hasChangesToLose, hasUnsavedForm, isReviewingCall, useAppSelector } from '@/renderer/store';
import { useMultiCall } from '@/renderer/telephony/react';

/** Whether this window has a call or unsaved text, which the end of the login would cut off. The others know it too. */
export function useWindowAtWork(): boolean {
  const { isInCall } = useMultiCall();
  const hasText = useAppSelector((state) => hasChangesToLose(state) || hasUnsavedForm(state));
  const isReviewing = useAppSelector(isReviewingCall);
  const isAtWork = isInCall || hasText || isReviewing;
  useEffect(() => (isAtWork ? holdInThisWindow('window-at-work') : undefined), [isAtWork]);
  return isAtWork;
}
