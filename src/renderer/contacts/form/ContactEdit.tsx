import { useEffect, useState } from 'react';
import { k, t } from '@/i18n';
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
import { DetailPageLayout, SlideOverHeader } from '@/renderer/ui';
import { CrmErrorState } from '../CrmErrorState';
import { useContactById } from '../useContactById';
import { ContactDetailSkeleton } from './ContactDetailSkeleton';
import { ContactForm, useEscapeToCancel } from './ContactForm';
import { type ContactFormValues, toContactFields, valuesOfContact } from './contactFormValues';
import { useContactSaving } from './useContactSaving';

/** Changes a contact in its CRM. A request for another contact or number starts a fresh form. */
export const ContactEdit = (params: SlideOverParams['contactEdit']) => (
  <EditedContact key={`${params.id} ${params.newPhoneNumber}`} {...params} />
);

function EditedContact({ id, newPhoneNumber }: SlideOverParams['contactEdit']) {
  const user = useCurrentUser();
  const dispatch = useAppDispatch();
  const { supportedIntegrations } = useIntegrationsState();
  const { contact, isMissing, error, reload } = useContactById(id);
  // A field that the user hasn't touched follows the contact, which colleagues may change meanwhile.
  const [changes, setChanges] = useState<Partial<ContactFormValues>>({});
  const { isSaving, takenEmail, save } = useContactSaving({ other: k.contactDetail_notification_error });
  const cancel = () =>
    void dispatch(
      contact ? setCurrentSlideover({ type: 'contactDetail', params: { contact } }) : hideSlideover(),
    );
  useEscapeToCancel(cancel);
  useEffect(() => {
    if (isMissing) dispatch(hideSlideover());
  }, [isMissing, dispatch]);

  const headline = t(k.contactDetailEdit_title);
  if (error) {
    return (
      <DetailPageLayout header={<SlideOverHeader headline={headline} />}>
        <CrmErrorState error={error} onReload={reload} />
      </DetailPageLayout>
    );
  }
  const integration = contact && findIntegrationByName(supportedIntegrations, contact.source);
  if (!contact || !integration) return <ContactDetailSkeleton />;

  const values = {
    ...valuesOfContact(contact, integration, user.getPhoneNumberRegion(), newPhoneNumber),
    ...changes,
  };
  const update = async () => {
    const fields = toContactFields(values, integration, '');
    const saved = await integrationPlatformService.updateContact(integration, fields, contact);
    dispatch(renameFavorite(user.id, saved));
    return saved;
  };
  return (
    <ContactForm
      headline={headline}
      contact={contact}
      integration={integration}
      values={values}
      takenEmail={takenEmail}
      onChange={(changed) => setChanges({ ...changes, ...findChanges(values, changed) })}
      startsAtLastNumber={!!newPhoneNumber}
      isSaving={isSaving}
      onSubmit={() => void save(values, integration, update)}
      onCancel={cancel}
    />
  );
}

const findChanges = (values: ContactFormValues, changed: ContactFormValues): Partial<ContactFormValues> =>
  Object.fromEntries(
    Object.entries(changed).filter(([field, value]) => value !== values[field as keyof ContactFormValues]),
  );
