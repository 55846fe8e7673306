import { useEffect } from 'react';
import { holdInThisWindow } from '@/renderer/core/windowLocks';
import { hasChangesToLose, useAppSelector } from '@/renderer/store';
import { useMultiCall } from '@/renderer/telephony/react';

/** Lets the other windows know while this one has a call or unsaved text, which the end of the login would cut off. */
export function useWindowAtWork(): void {
  const isInCall = useMultiCall().activeCall !== null;
  const hasText = useAppSelector(hasChangesToLose);
  const isAtWork = isInCall || hasText;
  useEffect(() => (isAtWork ? holdInThisWindow('window-at-work') : undefined), [isAtWork]);
}
