/*
 * Listens to the push events of call logs and keeps at most one remembered snackbar per session. A
 * failed push closes the session's previous snackbar and shows a new one, whose kind depends on
 * whether the session still exists and whether its review is on screen; a push that starts closes
 * it. When the network is back, failed sessions that aren't in review are published again, which
 * goes through the same events.
 */
import { useEffect, useEffectEvent, useRef } from 'react';
import { k, t } from '@/i18n';
import { displayTitleFor } from '@/renderer/core/crm/displayTitleFor';
import {
  appStore,
  callLogEvents,
  callLogSessionManager,
  getCallLogSessionId,
  publishCallLog,
  type SlideOverRequest,
  showSlideover,
  useAppDispatch,
  useCurrentUser,
} from '@/renderer/store';
import { callLoggingRequest } from '@/renderer/telephony/react/callLoggingRequest';
import {
  Button,
  ButtonSize,
  ButtonType,
  NotificationTone,
  useEmitterEvent,
  useNetworkStatus,
  useSnackbar,
} from '@/renderer/ui';

/**
 * True only for a slide-over that closes by itself and belongs to this session; the same call log
 * opened without autoClose doesn't count.
 */
function isInReview(sessionId: string): boolean {
  const open = appStore.getState().slideover.currentSlideover;
  return (
    open?.type === 'callLogging' && open.params.config.autoClose && getCallLogSessionId(open) === sessionId
  );
}

/** Tells the user that a call log didn't get through. If its view has closed, the snackbar is the way back to it. */
export function useCallLogPushErrorSnackbar(): void {
  const { showSnackbar, closeSnackbar } = useSnackbar();
  const user = useCurrentUser();
  const dispatch = useAppDispatch();
  // A ref, because the ids are needed by later events but never rendered.
  const snackbarIds = useRef(new Map<string, string | number>());

  const close = (sessionId: string) => {
    const id = snackbarIds.current.get(sessionId);
    if (id !== undefined) closeSnackbar(id);
    snackbarIds.current.delete(sessionId);
  };

  // Stays until it is closed, since it may be the user's only way back. Without a retry, the show
  // button is the sole action and keeps the default look.
  const showWayBack = (sessionId: string, message: string, view: SlideOverRequest, retry?: () => void) =>
    showSnackbar(message, NotificationTone.CRITICAL, {
      duration: Number.POSITIVE_INFINITY,
      renderActions: () => (
        <>
          {retry && (
            <Button buttonSize={ButtonSize.SMALL} onClick={retry}>
              {t(k.global_button_tryAgain_label)}
            </Button>
          )}
          <Button
            buttonSize={ButtonSize.SMALL}
            buttonType={retry && ButtonType.QUIET}
            onClick={() => {
              close(sessionId);
              dispatch(showSlideover(view));
            }}
          >
            {t(k.appMenu_contextButton_show)}
          </Button>
        </>
      ),
    });

  function showFailure(
    sessionId: string,
    detail: SlideOverRequest | null | undefined,
    party?: { phoneNumber: string; contactName?: string },
  ) {
    const text = t(k.global_notification_errorSavingContentIntegration);
    const describe = (name: string) => `${t(k.callLogging_slideOver_headline)} (${name}): ${text}`;
    const isShown = getCallLogSessionId(appStore.getState().slideover.currentSlideover) === sessionId;
    const session = callLogSessionManager.getSession(sessionId);
    // A living session comes first, as its view can be rebuilt from its call. Without one, the
    // detail view sent with the event serves, unless it is already open. What remains gets a plain
    // message.
    if (session && !isInReview(sessionId)) {
      const { phoneNumber, contact } = session.getViewState();
      const { title } = displayTitleFor(phoneNumber, contact, null, user.getPhoneNumberRegion());
      const review = callLoggingRequest(session.call, user.webUserId, true);
      const retry = () => dispatch(publishCallLog(sessionId));
      // A session that can't be saved gets no retry button, only the way back to its view.
      return showWayBack(sessionId, describe(title), review, session.canBeSaved ? retry : undefined);
    }
    if (detail && !isShown) {
      const number = displayTitleFor(party?.phoneNumber, null, null, user.getPhoneNumberRegion()).title;
      const name = party?.contactName ?? number;
      return showWayBack(sessionId, name ? describe(name) : text, detail);
    }
    // A review that ended by itself may be out of sight of its user for a while.
    const duration = isInReview(sessionId) ? Number.POSITIVE_INFINITY : undefined;
    return showSnackbar(text, NotificationTone.CRITICAL, { duration });
  }

  useEmitterEvent(callLogEvents, 'onPushStarted', close);
  useEmitterEvent(callLogEvents, 'onPushFailed', (sessionId, detail, party) => {
    // The old snackbar has to go before its id is overwritten, or nothing could close it any more.
    close(sessionId);
    snackbarIds.current.set(sessionId, showFailure(sessionId, detail, party));
  });

  // What failed in an outage needs nobody to try again once that is over, unless somebody may be writing in it.
  const { isNetworkOnline } = useNetworkStatus();
  const retryUnseen = useEffectEvent(() => {
    // Iterates over a copy, because publishing can remove an entry and a new failure can add it
    // again, and a Map would visit the added entry in the same loop.
    for (const sessionId of [...snackbarIds.current.keys()]) {
      const isUnseen = callLogSessionManager.getSession(sessionId) && !isInReview(sessionId);
      if (isUnseen) dispatch(publishCallLog(sessionId));
    }
  });
  // Depends on the network state alone: the effect event reads current values without making the
  // effect run again. On mount the map is empty, so nothing is sent.
  useEffect(() => {
    if (isNetworkOnline) retryUnseen();
  }, [isNetworkOnline]);
}
