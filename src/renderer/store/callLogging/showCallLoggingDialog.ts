import { k, t } from '@/i18n';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { getIntegrationDisplayName } from '@/renderer/core/crm/contactIntegrations';
import { askToDiscard } from '../askToDiscard';
import { integrationHasGrant } from '../records/integrations';
import type { AppDispatch } from '../rootReducer';
import type { CallLoggingState } from '../slices/callLoggingSlice';
import { showDialog } from '../slices/dialogSlice';
import type { IntegrationsState } from '../slices/integrationsSlice';
import { callLogSessionManager } from './callLogSessionManager';
import {
  type CallLoggingPhase,
  closeCallLog,
  pushAndCloseCallLog,
  pushCallLogPostCallEdit,
} from './pushCallLog';

type DialogArguments = { phase: CallLoggingPhase; next?: () => void };
type State = { callLogging: CallLoggingState; integrations: IntegrationsState };

/** Asks what shall become of the open call log before something else takes its place. */
export const showCallLoggingDialog =
  ({ phase, next }: DialogArguments) =>
  (dispatch: AppDispatch, getState: () => State): void => {
    const { callLogging, integrations } = getState();
    const { sessionId } = callLogging.callLogIdentifier;
    const leave = () => {
      dispatch(closeCallLog(sessionId));
      next?.();
    };
    const isReview = phase === 'post_call_editing';
    if (!isReview && callLogging.isCallDeleted) {
      dispatch(askToDiscard(leave));
      return;
    }
    const session = isReview ? callLogSessionManager.getSession(sessionId) : undefined;
    if (session && !session.canBeSaved) {
      const discard = () => {
        callLogSessionManager.clearCallLogSession(sessionId);
        leave();
      };
      if (session.hasText) dispatch(askToDiscard(discard));
      else discard();
      return;
    }
    // The push goes on without its view, and there is nothing left to decide.
    if (session?.isPublishing) {
      leave();
      return;
    }
    const review = session?.getViewState();
    const source = (review ?? callLogging).selectedEntities[0]?.source;
    const crm =
      source && integrationHasGrant(source, 'CALL_EVENT', integrations.grantedFeaturesByIntegration)
        ? getIntegrationDisplayName(source, integrations.supportedIntegrations)
        : undefined;

    const trackCancel = () =>
      amplitudeTrack({
        name: 'Close Call Logging Dialog Canceled',
        properties: { call_id: sessionId, in_call: isReview },
      });
    dispatch(
      showDialog({
        type: 'confirm',
        params: {
          title: t(k.callLogging_ConfirmDialog_headline),
          text: crm ? t(k.callLogging_ConfirmDialog_text, crm) : t(k.callLogging_noteOnly_ConfirmDialog_text),
          actionLabel: t(
            crm ? k.callLogging_slideOver_triggerButton : k.callLogging_noteOnly_slideOver_triggerButton,
          ),
          cancelLabel: t(
            isReview ? k.callLogging_ConfirmDialog_continueEditing : k.callLogging_ConfirmDialog_discard,
          ),
          onAction: async () => {
            // The log may have been pushed while the question stood.
            if (getState().callLogging.callLogIdentifier.sessionId !== sessionId) return next?.();
            // Pushed behind the scenes, so that neither a slow CRM nor an outage holds the user up.
            if (isReview) {
              void dispatch(pushCallLogPostCallEdit({ callId: sessionId, isDialog: true }));
              return leave();
            }
            if (await dispatch(pushAndCloseCallLog(phase, { callId: sessionId, isDialog: true }))) next?.();
          },
          onCancel: () => {
            trackCancel();
            if (phase === 'post_call') leave();
          },
          // One Escape too many, or a double click's second half on the backdrop, must not discard the text.
          onDismiss: trackCancel,
        },
      }),
    );
  };
