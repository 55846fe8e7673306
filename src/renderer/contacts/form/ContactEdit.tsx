import { useEffect } from 'react';
import { k, t } from '@/i18n';
import { getIntegrationsForContact } from '@/renderer/core/crm/contactIntegrations';
import { integrationPlatformService } from '@/renderer/core/crm/integrationPlatformService';
import {
  hideSlideover,
  type SlideOverParams,
  setCurrentSlideover,
  useAppDispatch,
  useCurrentUser,
  useIntegrationsState,
} from '@/renderer/store';
import { ContactLoadingSkeleton, SlideOverHeader } from '@/renderer/ui';
import { useContactById } from '../useContactById';
import { ContactForm } from './ContactForm';
import { createFormValues, toContactFields } from './contactFormValues';

export function ContactEdit({ id, newPhoneNumber }: SlideOverParams['contactEdit']) {
  const region = useCurrentUser().getPhoneNumberRegion();
  const dispatch = useAppDispatch();
  const integrations = useIntegrationsState();
  const { contact, isLoading } = useContactById(id);
  const [integration] = contact ? getIntegrationsForContact(integrations, contact) : [null];
  const headline = t(k.contactDetailEdit_title);

  // A contact that is gone can't be changed.
  useEffect(() => {
    if (!isLoading && !contact) dispatch(hideSlideover());
  }, [isLoading, contact, dispatch]);

  if (!contact || !integration) {
    return (
      <>
        <SlideOverHeader headline={headline} />
        <ContactLoadingSkeleton />
      </>
    );
  }
  return (
    <ContactForm
      key={`${id} ${newPhoneNumber}`}
      headline={headline}
      integration={integration}
      initialValues={createFormValues(integration, region, contact, newPhoneNumber)}
      save={(values) =>
        integrationPlatformService.updateContact(
          integration,
          toContactFields(values, integration, region, false),
          contact,
        )
      }
      focus={newPhoneNumber ? 'last' : 'first'}
      failureText={t(k.contactDetail_notification_error)}
      onCancel={() => dispatch(setCurrentSlideover({ type: 'contactDetail', params: { contact } }))}
    />
  );
}
