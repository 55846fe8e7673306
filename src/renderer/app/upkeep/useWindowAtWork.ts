import { useEffect } from 'react';
import { k, t } from '@/i18n';
import { PlatformBridge } from '@/renderer/core/platform';
import { holdInThisWindow } from '@/renderer/core/windowLocks';
import {
  hasCallLogToLose,
  hasContactToLose,
  isReviewingCall,
  showDialog,
  useAppDispatch,
  useAppSelector,
} from '@/renderer/store';
import { useMultiCall } from '@/renderer/telephony/react';
import { buildConfirmDialogRequest, useIsReloadAsked, useReloadQuestion } from '@/renderer/ui';

/**
 * Lets every window know while this one has a call or unsaved text, which the end of the login would cut off. The
 * browser asks before it closes such a page, and the desktop app before it ends or reloads it.
 */
export function useWindowAtWork(): void {
  const { isInCall } = useMultiCall();
  const hasText = useAppSelector((state) => hasCallLogToLose(state) || hasContactToLose(state));
  useReloadQuestion(isInCall || hasText);
  // The next page goes on with a review by itself, so a reload needs no question.
  const isReviewing = useAppSelector(isReviewingCall);
  useEffect(() => (isReviewing ? holdInThisWindow('window-at-work') : undefined), [isReviewing]);
  useEndQuestion();
}

function useEndQuestion() {
  const dispatch = useAppDispatch();
  const isNeeded = useIsReloadAsked();
  useEffect(() => {
    if (!isNeeded) return;
    const text = t(k.global_confirmdialog_end_text);
    return PlatformBridge.onEndRequested((label, proceed) =>
      dispatch(showDialog(buildConfirmDialogRequest(text, label, proceed))),
    );
  }, [isNeeded, dispatch]);
}
