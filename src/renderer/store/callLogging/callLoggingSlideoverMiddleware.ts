import type { Middleware } from '@reduxjs/toolkit';
import { shallowEqual } from 'react-redux';
import { askToDiscard } from '../askToDiscard';
import type { AppDispatch, RootState } from '../rootReducer';
import { hasUnsavedCallLog } from '../slices/callLoggingSlice';
import {
  getCallLogSessionId,
  hasContactToLose,
  hasUnsavedContact,
  type SlideOverRequest,
  setCurrentSlideover,
} from '../slices/slideoverSlice';
import { type CallLoggingPhase, pushCallLogPostCallEdit } from './pushCallLog';
import { showCallLoggingDialog } from './showCallLoggingDialog';
import { syncCallLogIdentifier } from './syncCallLogIdentifier';

type Guarded = Pick<RootState, 'slideover' | 'callLogging' | 'dialog'>;

/** The call that this request reviews. */
const getReviewedId = (request: SlideOverRequest | null) =>
  request?.type === 'callLogging' && request.params.config.autoClose
    ? request.params.callLogIdentifier.sessionId
    : undefined;

/** The phase of the call log that would be lost, or none when the slide-over may change at once. */
function unsavedPhase(state: Guarded, next: SlideOverRequest): CallLoggingPhase | undefined {
  const open = state.slideover.currentSlideover;
  if (getReviewedId(open) && next.type !== 'callLogging') return 'post_call_editing';
  if (open?.type !== 'inboxEventDetail' || !hasUnsavedCallLog(state)) return undefined;
  // The same call's detail, perhaps on another tab or to play its voicemail, keeps what was written.
  const isSameDetail = next.type === open.type && getCallLogSessionId(next) === getCallLogSessionId(open);
  return isSameDetail ? undefined : 'post_call';
}

/**
 * Holds a change of slide-over back until the user has saved or discarded the open call log or form. A review that goes
 * away all the same, as under the next call's, or that never gets its turn, is pushed as it stands.
 */
export const callLoggingSlideoverMiddleware: Middleware<object, Guarded, AppDispatch> = ({
  dispatch,
  getState,
}) => {
  const reviews = new Map<string, 'shown' | 'held'>();

  function pushAbandonedReviews() {
    const { slideover, dialog } = getState();
    for (const [callId, place] of reviews) {
      const isAlive =
        place === 'held' ? !!dialog.confirmDialog : getReviewedId(slideover.currentSlideover) === callId;
      if (isAlive) continue;
      reviews.delete(callId);
      // Does nothing for a log that got through, and joins a push that is under way.
      void dispatch(pushCallLogPostCallEdit({ callId, isDialog: false }));
    }
  }

  function guard(request: SlideOverRequest, pass: () => unknown) {
    const open = getState().slideover.currentSlideover;
    // Asked for once more, a form that is half typed or being saved stays as it is.
    const isSameRequest = open?.type === request.type && shallowEqual(open.params, request.params);
    if (isSameRequest && hasContactToLose(getState())) return;
    const reviewedId = getReviewedId(request);
    const show = () => {
      pass();
      if (reviewedId) reviews.set(reviewedId, 'shown');
      syncCallLogIdentifier(dispatch, request);
    };
    const phase = unsavedPhase(getState(), request);
    if (phase) dispatch(showCallLoggingDialog({ phase, next: show }));
    else if (hasUnsavedContact(getState())) dispatch(askToDiscard(show));
    else return show();
    if (reviewedId) reviews.set(reviewedId, 'held');
  }

  return (pass) => (action) => {
    const result = setCurrentSlideover.match(action)
      ? guard(action.payload, () => pass(action))
      : pass(action);
    pushAbandonedReviews();
    return result;
  };
};
