import { useCallback } from 'react';
import { type NavigateOptions, type To, useNavigate } from 'react-router';
import { type FocusRequest, setFocusRequest } from '@/renderer/core/focusRequests';
import { appLogger } from '@/renderer/core/logging';
import { isContactWritingPath } from '@/renderer/core/paths';
import {
  hasUnsavedCallLog,
  hasUnsavedContact,
  hideSlideover,
  showCallLoggingDialog,
  useAppDispatch,
} from '..';
import { askToDiscard } from '../askToDiscard';
import type { AppDispatch } from '../createUserStore';
import type { RootState } from '../rootReducer';

type GuardedNavigateOptions = NavigateOptions & {
  /** What shall take the focus there, if the user doesn't stay to keep their text. */
  focus?: FocusRequest;
};

export type GuardedNavigate = (to: To, autoHideSlideOver?: boolean, options?: GuardedNavigateOptions) => void;

/** Navigation that keeps out of paths the user has no right to and loses no unsaved text. */
export function useGuardedNavigate(): GuardedNavigate {
  const navigate = useNavigate();
  const dispatch = useAppDispatch();
  return useCallback(
    (to, autoHideSlideOver = false, { focus, ...options } = {}) => {
      const go = () => {
        if (focus) setFocusRequest(focus);
        void navigate(to, options);
      };
      dispatch(guardNavigation(to, autoHideSlideOver, go));
    },
    [dispatch, navigate],
  );
}

/** Reads the store at the moment of the call, so that the navigation function never changes. */
const guardNavigation =
  (to: To, autoHideSlideOver: boolean, go: () => void) =>
  (dispatch: AppDispatch, getState: () => RootState) => {
    const { integrations, slideover } = getState();
    const target = typeof to === 'string' ? to : (to.pathname ?? '');
    if (isContactWritingPath(target) && !integrations.grantedFeatures.includes('CONTACT_WRITE')) {
      // Telemetry gets the text alone, and the path may hold a short number.
      appLogger.warn('User is not granted to navigate to path', target);
      return;
    }
    const open = slideover.currentSlideover?.type;
    if (!autoHideSlideOver || !open || open === 'callLogging') return go();
    if (open === 'inboxEventDetail' && hasUnsavedCallLog(getState())) {
      dispatch(showCallLoggingDialog({ phase: 'post_call', next: go }));
      return;
    }
    const leave = () => {
      appLogger.info(`Hiding slide over for path ${target}`);
      dispatch(hideSlideover());
      go();
    };
    if (hasUnsavedContact(getState())) dispatch(askToDiscard(leave));
    else leave();
  };
