/*
 * Lays out the editable parts of a call log: associated records, note, call outcome, task and an
 * embedded view for the contact. It keeps no state of its own: values are read from the session
 * through useSessionState, and the session is handed down to the fields. The flags of the CRM
 * profile decide one by one which parts appear. Without a profile, the note and the embedded view
 * are what remains.
 */
import { k, t } from '@/i18n';
import { displayTitleFor } from '@/renderer/core/crm/displayTitleFor';
import { toE164 } from '@/renderer/core/numbers/phoneNumbers';
import { type CallLogSession, type CrmProfile, useCurrentUser } from '@/renderer/store';
import { useMultiCall } from '@/renderer/telephony/react';
import { EmbeddedView, ExternalTextLink, SlideOverSection } from '@/renderer/ui';
import { AssociationSelect } from './associations/AssociationSelect';
import { MinCallDurationBanner } from './associations/MinCallDurationBanner';
import styles from './CallLogContent.module.css';
import { CallLogNoteEditor } from './fields/CallLogNoteEditor';
import { CallOutcomeField } from './fields/CallOutcomeField';
import { TaskForm } from './fields/TaskForm';
import { useSessionState } from './useCallLogSession';

type CallLogContentProps = {
  session: CallLogSession;
  /** Without one there is only the note. Its editor stays when a contact is found in mid-sentence. */
  crm: CrmProfile | undefined;
  stopCountdown: () => boolean;
  /**
   * Gets true while the dialog for choosing records is visible. The slide-over then leaves the
   * Escape key to that dialog.
   */
  onPickingChange: (isPicking: boolean) => void;
};

export function CallLogContent({ session, crm, stopCountdown, onPickingChange }: CallLogContentProps) {
  const region = useCurrentUser().getPhoneNumberRegion();
  const sessionContact = useSessionState(session, 'contact');
  const phoneNumber = useSessionState(session, 'phoneNumber');
  // The session may hold a contact even when no profile is given. It is dropped here, so that the
  // title, the link and the embedded view agree with a layout without CRM.
  const contact = crm && sessionContact;
  const partyName = displayTitleFor(phoneNumber, contact, null, region).title;
  // A contact with two numbers gives both of them; without a contact, the list holds just the
  // call's own number in E.164 form. A contact with no numbers gives an empty list, because only a
  // missing contact brings the fallback.
  const numbers = contact?.phoneNumbers.map(({ e164 }) => e164) ?? [toE164(phoneNumber, region)];

  return (
    <>
      {crm?.userCanCallLog && <CallAssociations session={session} onPickingChange={onPickingChange} />}
      <SlideOverSection headline={t(k.global_note_headline)}>
        <div className={styles.fields}>
          <CallLogNoteEditor session={session} partyName={partyName} stopCountdown={stopCountdown} />
          {crm?.hasCallEventGrant && <CallOutcomeField session={session} integration={crm.integration} />}
          {contact?.contactUrl && (
            <ExternalTextLink to={contact.contactUrl} className={styles.link}>
              {t(k.callLogging_slideOver_externalLink_label, partyName)}
            </ExternalTextLink>
          )}
        </div>
      </SlideOverSection>
      {crm?.userCanCreateTask && <TaskForm session={session} integrationName={crm.integration.name} />}
      <EmbeddedView name="contactSmallTalk" props={{ numbers, contactId: contact?.id }} />
    </>
  );
}

/**
 * A component of its own, so that its subscriptions exist only for users who may log calls. The
 * select counts as loading until both the records and the stored log have arrived, since either
 * may still change what is selected.
 */
function CallAssociations({
  session,
  onPickingChange,
}: Pick<CallLogContentProps, 'session' | 'onPickingChange'>) {
  const { sessionId } = session.identifier;
  const { activeCall } = useMultiCall();
  const areEntitiesLoading = useSessionState(session, 'areEntitiesLoading');
  const isStoredLogLoading = useSessionState(session, 'noteLoading');
  // The active call is taken only if its document id is this session's id. During another call, or
  // when none is active, the call kept in the session is used.
  const call = activeCall?.inboxEventIdentifier.docId === sessionId ? activeCall : session.call;
  return (
    <AssociationSelect
      callLogIdentifier={session.identifier}
      inCall
      associations={useSessionState(session, 'allEntities')}
      selectedEntities={useSessionState(session, 'selectedEntities')}
      isLoading={areEntitiesLoading || isStoredLogLoading}
      banner={<MinCallDurationBanner call={call} sessionId={sessionId} inCall />}
      onChange={(selection) => session.selectEntities(selection)}
      onAccept={() => session.save()}
      onDialogVisibilityChanged={onPickingChange}
    />
  );
}
