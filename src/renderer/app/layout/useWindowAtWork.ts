import { useEffect } from 'react';
import { k, t } from '@/i18n';
import { PlatformBridge } from '@/renderer/core/platform';
import { holdInThisWindow } from '@/renderer/core/windowLocks';
import {
  hasChangesToLose,
  hasFormToLose,
  isReviewingCall,
  showDialog,
  useAppDispatch,
  useAppSelector,
} from '@/renderer/store';
import { useMultiCall } from '@/renderer/telephony/react';
import { buildConfirmDialogRequest, useReloadQuestion } from '@/renderer/ui';

/**
 * Lets every window know while this one has a call or unsaved text, which the end of the login would cut off. The
 * browser asks before it closes a page with such a text, and the desktop app before it ends either.
 */
export function useWindowAtWork(): void {
  const { isInCall } = useMultiCall();
  const isReviewing = useAppSelector(isReviewingCall);
  const hasCall = isInCall || isReviewing;
  useEffect(() => (hasCall ? holdInThisWindow('window-at-work') : undefined), [hasCall]);
  const hasText = useAppSelector((state) => hasChangesToLose(state) || hasFormToLose(state));
  useReloadQuestion(hasText);
  // The next page goes on with a review by itself.
  useEndQuestion(isInCall || hasText);
}

function useEndQuestion(isNeeded: boolean) {
  const dispatch = useAppDispatch();
  useEffect(() => {
    if (!isNeeded) return;
    const text = t(k.global_confirmdialog_end_text);
    return PlatformBridge.onEndRequested((label, proceed) =>
      dispatch(showDialog(buildConfirmDialogRequest(text, label, proceed))),
    );
  }, [isNeeded, dispatch]);
}
