/*
 * Offers a button that writes a call's summary into its call log draft and marks that draft ready
 * to send. The exported component decides whether the button appears, and the inner one holds the
 * hooks and does the work, so a user who may not push never mounts the draft sync or the status
 * subscription. A click is tracked first, then the draft is synced through the inbox actions'
 * wrapper. What the button shows afterwards comes mainly from the push status hook, with one local
 * flag for the time of the call itself.
 */
import { useState } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { type ContactRecord, removeIntegrationPrefix } from '@/renderer/core/crm/contactRecord';
import type { InboxEvent } from '@/renderer/data';
import { useCrmPushStatus } from '@/renderer/integrations/callLogging/documents/useCrmPushStatus';
import {
  type CallLogIdentifier,
  findIntegrationByName,
  type IntegrationsState,
  integrationHasGrant,
  isCallLogFieldEditable,
  useAppSelector,
  useCurrentUser,
} from '@/renderer/store';
import { Button, LoadingSuccessIcon, Tooltip } from '@/renderer/ui';
import { useCallLogDraftSync } from '../../useCallLogDraftSync';
import { useInboxActions } from '../../useInboxActions';

type PushSummaryButtonProps = {
  event: InboxEvent;
  callLogIdentifier: CallLogIdentifier;
  contact: ContactRecord;
  summary: string;
  /** Whether a CRM has the call already. */
  isLogged: boolean;
};

/** Sends the summary to the contact's CRM. Only who had the call may, and only where that CRM takes it. */
export function PushSummaryButton(props: PushSummaryButtonProps) {
  const isOwner = useCurrentUser().webUserId === props.event.owner;
  const isTaken = useAppSelector(({ integrations }) =>
    takesSummary(integrations, props.contact.source, props.isLogged),
  );
  return isOwner && isTaken ? <PushButton {...props} /> : null;
}

/**
 * Asks for three things in turn: the call event grant for this source, the feature for creating
 * call entities, and, for a call that is logged already, an editable 'note' field. An unlogged
 * call passes the last test without the field being looked up. A source that matches no supported
 * integration fails at the second.
 */
function takesSummary(
  { supportedIntegrations, grantedFeaturesByIntegration }: IntegrationsState,
  source: string,
  isLogged: boolean,
) {
  return (
    integrationHasGrant(source, 'CALL_EVENT', grantedFeaturesByIntegration) &&
    !!findIntegrationByName(supportedIntegrations, source)?.features.includes(
      'EVENT_CALL_INTEGRATION_ENTITIES_CREATE',
    ) &&
    (!isLogged || isCallLogFieldEditable(supportedIntegrations, source, 'note'))
  );
}

function PushButton({ event, callLogIdentifier, contact, summary, isLogged }: PushSummaryButtonProps) {
  const { attempt } = useInboxActions();
  const { syncCallLogDraft, areEntitiesLoading } = useCallLogDraftSync(callLogIdentifier, event);
  const { isLogDue, isLoading, isSuccessful, isPushed, areEntitiesPending, hasNoSelectedEntities } =
    useCrmPushStatus(callLogIdentifier);
  // Covers the time from the click until the sync settles, so the button is busy at once and
  // needn't wait for the status hook to report loading.
  const [isSending, setIsSending] = useState(false);
  const isPushing = isSending || isLoading;

  async function push() {
    amplitudeTrack({
      name: 'Push To CRM Button Clicked',
      properties: { call_id: event.id, in_call: false, push_type: 'button' },
    });
    const { id, source, type } = contact;
    // A logged call sends no entities with the draft. Otherwise the contact becomes the one
    // entity, its id stripped of the integration prefix and its type falling back to 'contacts'.
    const entities = isLogged
      ? []
      : [{ id: removeIntegrationPrefix(source, id), source, type: type ?? 'contacts' }];
    setIsSending(true);
    await attempt('Could not edit call log draft with summary', () =>
      syncCallLogDraft({ summary, shouldIncludeSummary: true }, { readyToSend: true, entities }),
    );
    setIsSending(false);
  }

  const idleLabel = isSuccessful
    ? k.callDetailSummary_button_pushed_text
    : k.contactDialogItem_button_pushToCrm_text;
  // The tooltip's own flag is inverted: it can show only when the log is pushed and no entity is
  // selected.
  return (
    <Tooltip
      content={t(k.callDetailSummary_button_pushToCRM_tooltip_disabled)}
      disabled={!(isPushed && hasNoSelectedEntities)}
      padding={8}
      usePortal
    >
      <Button
        buttonSize="micro"
        disabled={isLogDue || isPushing || isPushed || areEntitiesLoading || areEntitiesPending}
        onClick={push}
      >
        <LoadingSuccessIcon
          icon={<Icons.Add size={16} />}
          isLoading={isPushing}
          isSuccessful={isSuccessful}
        />
        {t(isPushing ? k.callLogging_ListItemThreadEvent_entities_pending : idleLabel)}
      </Button>
    </Tooltip>
  );
}
