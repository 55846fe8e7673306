import { useMemo } from 'react';
import { amplitudeTrack } from '@/renderer/core/analytics';
import {
  appStore,
  type CallLoggingPhase,
  editSummary,
  hasUnsavedCallLog,
  hideSlideover,
  pushAndCloseCallLog,
  showCallLoggingDialog,
  useAppDispatch,
} from '@/renderer/store';

/** What the views of a call log do with it. The functions never change. */
export function useCallLoggingActions() {
  const dispatch = useAppDispatch();
  return useMemo(
    () => ({
      /** Resolves to whether the log got through and its view closed. The user has been told if it didn't. */
      onPush: (phase: CallLoggingPhase, sessionId: string, isByHand = true) =>
        dispatch(pushAndCloseCallLog(phase, { callId: sessionId, isDialog: false, isByHand })),

      /** Kept until the push. */
      onAiSummarySave(summary: string, hasChanges = true): void {
        dispatch(editSummary({ summary, hasChanges }));
      },

      onSlideOverClose(phase: CallLoggingPhase): void {
        const state = appStore.getState();
        amplitudeTrack({
          name: 'Close Call Logging Button Clicked',
          properties: {
            call_id: state.callLogging.callLogIdentifier.sessionId,
            in_call: phase !== 'post_call',
          },
        });
        if (phase === 'post_call_editing' || (phase === 'post_call' && hasUnsavedCallLog(state))) {
          dispatch(showCallLoggingDialog({ phase }));
        } else {
          dispatch(hideSlideover());
        }
      },
    }),
    [dispatch],
  );
}
