import { k, t } from '@/i18n';
import { wait } from '@/renderer/core/waiting';
import { isHeldInAnyWindow } from '@/renderer/core/windowLocks';
import { showCallLoggingDialog } from '../callLogging/showCallLoggingDialog';
import type { AppDispatch, RootState } from '../rootReducer';
import { hasUnsavedCallLog } from '../slices/callLoggingSlice';
import { showDialog } from '../slices/dialogSlice';
import { isReviewingCall } from '../slices/slideoverSlice';

/** All windows share the login, so the user decides while one of them has a call or unsaved text. */
export const askBeforeSignOut =
  (signOut: () => unknown) =>
  async (dispatch: AppDispatch, getState: () => RootState): Promise<void> => {
    const isReviewing = isReviewingCall(getState());
    if (isReviewing || hasUnsavedCallLog(getState())) {
      const next = () => void dispatch(askBeforeSignOut(signOut));
      dispatch(showCallLoggingDialog({ phase: isReviewing ? 'post_call_editing' : 'post_call', next }));
      return;
    }
    // A text that has just been saved or discarded counts until the next render.
    await wait(0);
    if (!(await isHeldInAnyWindow('window-at-work'))) return void signOut();
    dispatch(
      showDialog({
        type: 'confirm',
        params: {
          title: t(k.global_button_signout_label),
          text: t(k.global_confirmdialog_signout_text),
          actionLabel: t(k.global_button_logout_label),
          onAction: signOut,
        },
      }),
    );
  };
