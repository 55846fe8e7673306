import { useEffect } from 'react';
import { isOverForUser } from '@/renderer/core/calls/CallModelState';
import { holdInThisWindow } from '@/renderer/core/windowLocks';
import { hasChangesToLose, useAppSelector } from '@/renderer/store';
import { useMultiCall } from '@/renderer/telephony/react';

/** Whether this window has a call or unsaved text, which the end of the login would cut off. The others know it too. */
export function useWindowAtWork(): boolean {
  const { activeCall } = useMultiCall();
  // An ended call stays on screen for a moment.
  const isInCall = !!activeCall && !isOverForUser(activeCall.state);
  const hasText = useAppSelector(hasChangesToLose);
  const isAtWork = isInCall || hasText;
  useEffect(() => (isAtWork ? holdInThisWindow('window-at-work') : undefined), [isAtWork]);
  return isAtWork;
}
