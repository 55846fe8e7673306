import type { Middleware } from '@reduxjs/toolkit';
import type { AppDispatch, RootState } from '../rootReducer';
import { setCurrentSlideover } from '../slices/slideoverSlice';
import { type CallLoggingPhase, showCallLoggingDialog } from './showCallLoggingDialog';
import { syncCallLogIdentifier } from './syncCallLogIdentifier';

type Guarded = Pick<RootState, 'slideover' | 'callLogging'>;

/** The phase of the call log that would be lost, or none when the slide-over may change at once. */
function unsavedPhase({ slideover, callLogging }: Guarded, nextType: string): CallLoggingPhase | undefined {
  const open = slideover.currentSlideover;
  if (open?.type === 'callLogging' && nextType !== 'callLogging' && open.params.config.autoClose) {
    return 'post_call_editing';
  }
  return open?.type === 'inboxEventDetail' && callLogging.hasChanges ? 'post_call' : undefined;
}

/** Holds a change of slide-over back until the user has saved or discarded the open call log. */
export const callLoggingSlideoverMiddleware: Middleware<object, Guarded, AppDispatch> =
  ({ dispatch, getState }) =>
  (pass) =>
  (action) => {
    if (!setCurrentSlideover.match(action)) return pass(action);
    const passAndSync = () => {
      const result = pass(action);
      syncCallLogIdentifier(dispatch, action.payload);
      return result;
    };
    const phase = unsavedPhase(getState(), action.payload.type);
    if (!phase) return passAndSync();
    dispatch(showCallLoggingDialog({ phase, next: passAndSync }));
  };
