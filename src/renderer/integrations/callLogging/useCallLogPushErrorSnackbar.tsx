import { useEffect, useEffectEvent, useRef } from 'react';
import { k, t } from '@/i18n';
import { displayTitleFor } from '@/renderer/core/crm/displayTitleFor';
import {
  appStore,
  type CallLogSession,
  callLogEvents,
  callLogSessionManager,
  getCallLogSessionId,
  publishCallLog,
  setCurrentSlideover,
  useAppDispatch,
  useCurrentUser,
} from '@/renderer/store';
import { callLoggingRequest } from '@/renderer/telephony/react/callLoggingRequest';
import { Button, ButtonSize, ButtonType, NotificationTone, useSnackbar } from '@/renderer/ui';

/** Tells the user that a call log didn't get through. If its view has closed, the snackbar is the way back to it. */
export function useCallLogPushErrorSnackbar(): void {
  const { showSnackbar, closeSnackbar } = useSnackbar();
  const user = useCurrentUser();
  const dispatch = useAppDispatch();
  const snackbarIds = useRef(new Map<string, string | number>());

  const close = (sessionId: string) => {
    const id = snackbarIds.current.get(sessionId);
    if (id !== undefined) closeSnackbar(id);
    snackbarIds.current.delete(sessionId);
  };

  const showWayBack = ({ call, identifier: { sessionId } }: CallLogSession) => {
    const { phoneNumber, contact } = call.initialParticipant;
    const { title } = displayTitleFor(phoneNumber, contact, null, user.getPhoneNumberRegion());
    const retry = () => dispatch(publishCallLog(sessionId));
    const reopen = () => {
      close(sessionId);
      dispatch(setCurrentSlideover(callLoggingRequest(call, user.webUserId, 'post-call')));
    };
    const message = `${t(k.callLogging_slideOver_headline)} (${title}): ${t(k.global_notification_errorSavingContentIntegration)}`;
    return showSnackbar(message, NotificationTone.CRITICAL, {
      duration: Number.POSITIVE_INFINITY,
      renderActions: () => (
        <>
          <Button buttonSize={ButtonSize.SMALL} onClick={retry}>
            {t(k.global_button_tryAgain_label)}
          </Button>
          <Button buttonSize={ButtonSize.SMALL} buttonType={ButtonType.QUIET} onClick={reopen}>
            {t(k.appMenu_contextButton_show)}
          </Button>
        </>
      ),
    });
  };

  const onPushStarted = useEffectEvent(close);
  const onPushFailed = useEffectEvent((sessionId: string) => {
    const open = appStore.getState().slideover.currentSlideover;
    const isShown = open?.type === 'callLogging' && getCallLogSessionId(open) === sessionId;
    const session = callLogSessionManager.getSession(sessionId);
    close(sessionId);
    const id =
      session && !(isShown && open.params.config.autoClose)
        ? showWayBack(session)
        : showSnackbar(t(k.global_notification_errorSavingContentIntegration), NotificationTone.CRITICAL);
    snackbarIds.current.set(sessionId, id);
  });

  useEffect(() => {
    const started = (sessionId: string) => onPushStarted(sessionId);
    const failed = (sessionId: string) => onPushFailed(sessionId);
    callLogEvents.on('onPushStarted', started).on('onPushFailed', failed);
    return () => void callLogEvents.off('onPushStarted', started).off('onPushFailed', failed);
  }, []);
}
