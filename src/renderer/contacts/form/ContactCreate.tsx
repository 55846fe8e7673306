import { k, t } from '@/i18n';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { integrationPlatformService } from '@/renderer/core/crm/integrationPlatformService';
import {
  hideSlideover,
  integrationHasGrant,
  type SlideOverParams,
  useAppDispatch,
  useCurrentUser,
  useIntegrationsState,
} from '@/renderer/store';
import { SlideOverHeader } from '@/renderer/ui';
import { ContactForm } from './ContactForm';
import { createFormValues, toContactFields } from './contactFormValues';

/** Creates a contact in the first connected CRM that takes one. */
export function ContactCreate({ phoneNumber, sessionId }: SlideOverParams['contactCreate']) {
  const region = useCurrentUser().getPhoneNumberRegion();
  const dispatch = useAppDispatch();
  const { supportedIntegrations, connectedIntegrations, grantedFeaturesByIntegration } =
    useIntegrationsState();
  const writable = supportedIntegrations.filter(
    ({ name, features }) =>
      features.includes('CONTACT_CREATE') &&
      integrationHasGrant(name, 'CONTACT_WRITE', grantedFeaturesByIntegration),
  );
  const connected = connectedIntegrations.find(({ name }) => writable.some((each) => each.name === name));
  const integration = writable.find(({ name }) => name === connected?.name);
  const headline = t(k.contactDetailCreate_title);
  if (!integration || !connected) return <SlideOverHeader headline={headline} />;

  return (
    <ContactForm
      key={integration.name}
      headline={headline}
      integration={integration}
      initialValues={createFormValues(integration, region, undefined, phoneNumber)}
      save={async (values) => {
        const fields = toContactFields(values, integration, region, true);
        const contact = await integrationPlatformService.createContact(integration, connected, fields);
        amplitudeTrack({
          name: 'Contact Created',
          properties: { contact_integration_name: integration.name, call_id: sessionId },
        });
        return contact;
      }}
      failureText={t(k.global_notification_errorInCRM)}
      onCancel={() => dispatch(hideSlideover())}
    />
  );
}
