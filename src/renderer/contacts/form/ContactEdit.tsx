/*
 * Edits a contact by storing only what the user changed and laying it over the newest known record
 * on every render, so fields left alone follow updates from the CRM. The record becomes form
 * values, the changes are applied, the labels are fitted to the CRM, and each edit is added back
 * to the changes. Submitting sends the combined values, then renames the favourite, and hands over
 * params from which the form can be restored.
 */
import { useEffect, useState } from 'react';
import { k, t } from '@/i18n';
import {
  addChanges,
  applyChanges,
  fitLabels,
  keepTypedRows,
  NO_CHANGES,
  toContactFields,
  valuesOfContact,
} from '@/renderer/core/crm/contactFormValues';
import { integrationPlatformService } from '@/renderer/core/crm/integrationPlatformService';
import {
  findIntegrationByName,
  hideSlideover,
  renameFavorite,
  type SlideOverParams,
  setCurrentSlideover,
  useAppDispatch,
  useCurrentUser,
  useIntegrationsState,
} from '@/renderer/store';
import {
  DetailPageLayout,
  InlineBanner,
  NotificationTone,
  SlideOverHeader,
  useSnackbar,
} from '@/renderer/ui';
import { CrmErrorState } from '../CrmErrorState';
import { useContactById } from '../useContactById';
import { ContactDetailSkeleton } from './ContactDetailSkeleton';
import { ContactForm, useEscapeToCancel } from './ContactForm';
import { useContactSaving } from './useContactSaving';

/** Changes a contact in its CRM. Another contact or number, or a form that was left, starts afresh. */
export const ContactEdit = (params: SlideOverParams['contactEdit']) => (
  <EditedContact key={`${params.id} ${params.newPhoneNumber} ${params.form?.snackbarId}`} {...params} />
);

function EditedContact({ id, newPhoneNumber, form }: SlideOverParams['contactEdit']) {
  const user = useCurrentUser();
  const dispatch = useAppDispatch();
  const { supportedIntegrations } = useIntegrationsState();
  const { contact: latest, isMissing, error, reload } = useContactById(id);
  // A colleague may delete the contact, or its CRM may be disconnected: what was typed stays.
  const [lastSeen, setLastSeen] = useState(form?.contact ?? latest);
  // Before the first record has been stored in state, the one just loaded steps in.
  const contact = lastSeen ?? latest;
  const [changes, setChanges] = useState(form?.changes ?? NO_CHANGES);
  const { showSnackbar } = useSnackbar();
  const { saving, takenEmail, save } = useContactSaving(
    { other: k.contactDetail_notification_error },
    form?.snackbarId,
    id,
  );
  const cancel = () => {
    dispatch(hideSlideover());
    // Opening the details must come after hiding, or they would be closed again. If the contact is
    // no longer available, the slide-over just closes.
    if (latest) dispatch(setCurrentSlideover({ type: 'contactDetail', params: { contact: latest } }));
  };
  useEscapeToCancel(cancel);
  // True only if there was never a record to edit. A contact that disappears later keeps its form,
  // with a banner above it.
  const hasNothingToEdit = isMissing && !contact;
  useEffect(() => {
    if (!hasNothingToEdit) return;
    showSnackbar(t(k.global_pendrel_CONTACT_NOT_FOUND), NotificationTone.CRITICAL);
    dispatch(hideSlideover());
  }, [hasNothingToEdit, showSnackbar, dispatch]);

  const headline = t(k.contactDetailEdit_title);
  // An error that comes after the contact has loaded doesn't replace the form either.
  if (error && !contact) {
    return (
      <DetailPageLayout header={<SlideOverHeader headline={headline} />}>
        <CrmErrorState error={error} onReload={reload} />
      </DetailPageLayout>
    );
  }
  const integration = contact && findIntegrationByName(supportedIntegrations, contact.source);
  // Also covers a contact whose CRM isn't among the supported ones, as its fields can't be laid
  // out without it.
  if (!contact || !integration) return <ContactDetailSkeleton />;

  const stored = valuesOfContact(contact, integration, user.getPhoneNumberRegion(), newPhoneNumber);
  const changed = applyChanges(stored, changes);
  const values = { ...changed, phoneNumbers: fitLabels(changed.phoneNumbers, integration) };
  // Setting state while rendering makes React render again before anything is painted. The
  // comparison ends this after one round, since `lastSeen` then equals `latest`. The phone rows
  // are kept by the values of this render, which rest on the record seen before, so typed rows
  // survive the switch.
  if (latest && latest !== lastSeen) {
    setLastSeen(latest);
    setChanges(keepTypedRows(changes, values.phoneNumbers));
  }
  // The favourite is renamed only after the CRM has accepted the update, and from the record it
  // returned; a failure skips the renaming.
  const update = async () => {
    const fields = toContactFields(values, integration, '');
    const saved = await integrationPlatformService.updateContact(integration, fields, contact);
    dispatch(renameFavorite(user.id, saved));
    return saved;
  };
  return (
    <ContactForm
      headline={headline}
      notice={isMissing && <InlineBanner message={t(k.global_pendrel_CONTACT_NOT_FOUND)} />}
      contact={contact}
      integration={integration}
      initialValues={stored}
      values={values}
      takenEmail={takenEmail}
      onChange={(next) => setChanges(addChanges(changes, values, next))}
      startsAtLastNumber={!!newPhoneNumber}
      saving={saving}
      onSubmit={() => {
        // The same result goes into the state and into the params, so a restored form shows the
        // phone rows as they were submitted.
        const sent = keepTypedRows(changes, values.phoneNumbers);
        setChanges(sent);
        // The params carry the contact too, so a restored form has something to edit even before
        // the record has loaded again.
        void save(values, integration, update, (snackbarId) => ({
          type: 'contactEdit',
          params: { id, newPhoneNumber, form: { snackbarId, contact, changes: sent } },
        }));
      }}
      onCancel={cancel}
    />
  );
}
