import { createAsyncThunk } from '@reduxjs/toolkit';
import { k, t } from '@/i18n';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { toCallLogCallInfo } from '@/renderer/core/crm/callLogDraft';
import { getInboxEvent } from '../documents/inboxEvents';
import { findIntegrationByName, integrationHasGrant } from '../records/integrations';
import type { AppDispatch } from '../rootReducer';
import { type CallLoggingState, resetCallLoggingStore } from '../slices/callLoggingSlice';
import { showDialog } from '../slices/dialogSlice';
import type { IntegrationsState } from '../slices/integrationsSlice';
import { hideSlideover } from '../slices/slideoverSlice';
import { pushCallLogPostCall, pushCallLogPostCallEdit } from './pushCallLog';

/** During the call, right after it, or later from the inbox. */
export type CallLoggingPhase = 'in_call' | 'post_call_editing' | 'post_call';

type DialogArguments = { phase: CallLoggingPhase; next?: () => void };
type State = { callLogging: CallLoggingState; integrations: IntegrationsState };

async function pushFromDialog(phase: CallLoggingPhase, callLogging: CallLoggingState, dispatch: AppDispatch) {
  const { accountId, channelId, sessionId } = callLogging.callLogIdentifier;
  const event = accountId ? await getInboxEvent({ accountId, channelId, docId: sessionId }) : null;
  const push = {
    callInfo: event ? toCallLogCallInfo(event) : undefined,
    isDialog: true,
    callId: sessionId,
    crmEntitiesCount: callLogging.selectedEntities.length,
  };
  if (phase === 'post_call') await dispatch(pushCallLogPostCall(push)).unwrap();
  if (phase === 'post_call_editing') await dispatch(pushCallLogPostCallEdit(push)).unwrap();
}

/** Asks what shall become of the open call log before something else takes its place. */
export const showCallLoggingDialog = createAsyncThunk<
  void,
  DialogArguments,
  { state: State; dispatch: AppDispatch }
>('dialog/showCallLoggingDialog', ({ phase, next }, { dispatch, getState }) => {
  const { callLogging, integrations } = getState();
  const source = callLogging.selectedEntities[0]?.source;
  const crm =
    source && integrationHasGrant(source, 'CALL_EVENT', integrations.grantedFeaturesByIntegration)
      ? findIntegrationByName(integrations.supportedIntegrations, source)?.displayName || 'CRM'
      : undefined;

  const leave = () => {
    dispatch(hideSlideover());
    dispatch(resetCallLoggingStore());
    next?.();
  };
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
          phase === 'post_call'
            ? k.callLogging_ConfirmDialog_discard
            : k.callLogging_ConfirmDialog_continueEditing,
        ),
        onAction: async () => {
          await pushFromDialog(phase, getState().callLogging, dispatch);
          leave();
        },
        onCancel: () => {
          amplitudeTrack({
            name: 'Close Call Logging Dialog Canceled',
            properties: {
              call_id: callLogging.callLogIdentifier.sessionId,
              in_call: phase === 'post_call_editing',
            },
          });
          if (phase === 'post_call') leave();
        },
      },
    }),
  );
});
