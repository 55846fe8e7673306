/*
 * Connects one CRM, named by the route, from a form whose fields depend on the integration. The
 * typed values live in ConnectForm until it is submitted, when they are trimmed and handed to
 * connectIntegration with the chosen area code region. Success isn't handled in the form: the new
 * connection appears in the store, and the page then renders a redirect to the detail page.
 * Failures stay here, as a banner in the form or as a snackbar for OAuth.
 */
import { useEffect, useState } from 'react';
import { useParams } from 'react-router';
import { findTranslation, k, t } from '@/i18n';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { appLogger } from '@/renderer/core/logging';
import type { IntegrationConfigValue, SupportedIntegration } from '@/renderer/data';
import {
  findIntegrationByName,
  needsAccountUrl,
  useCurrentUser,
  useIntegrationsState,
} from '@/renderer/store';
import {
  Divider,
  ExternalTextLink,
  Form,
  InlineBanner,
  NavigateOnMount,
  NotificationTone,
  SettingsCard,
  TextInput,
  useSnackbar,
} from '@/renderer/ui';
import { AreaCodeSelect, toAreaCodeRegion } from './AreaCodeSelect';
import { ConnectButton, HowItWorksCard, IntegrationPage } from './IntegrationPage';
import { type ConfigValues, connectIntegration } from './integrationConnection';
import { useIntegrationPaths } from './useIntegrationPaths';

/** The page that connects one CRM. It gives way to the detail page as soon as the connection exists. */
export function IntegrationFormDialog() {
  const { name = '' } = useParams();
  const paths = useIntegrationPaths();
  const { supportedIntegrations, connectedIntegrations } = useIntegrationsState();
  const integration = findIntegrationByName(supportedIntegrations, name);
  // In an effect, so that an unknown name is logged when it or the lookup's result changes, and
  // not on every render.
  useEffect(() => {
    if (!integration) appLogger.error('IntegrationFormDialog: Unsupported integration', name);
  }, [integration, name]);

  // The live catalogue may still bring it.
  if (!integration) return null;
  // This is what leaves the form after a successful connect. With replace, going back doesn't lead
  // to the form of a CRM that is already connected.
  if (findIntegrationByName(connectedIntegrations, name))
    return <NavigateOnMount to={paths.detail(name)} replace />;
  // The key gives each CRM a fresh form, so values typed for one can't be submitted to another
  // when the route changes.
  return (
    <IntegrationPage integration={integration}>
      <ConnectForm key={name} integration={integration} />
    </IntegrationPage>
  );
}

/**
 * Label first, placeholder second, as the form reads them by index. The satisfies clause turns a
 * config value without texts into a type error, while as const keeps the keys exact.
 */
const FIELD_TEXTS = {
  key: [k.integrations_textInput_apiKey_label, k.integrations_textInput_apiKey_placeholder],
  username: [k.integrations_textInput_username_label, k.integrations_textInput_username_placeholder],
  url: [k.integrations_textInput_apiUrl_label, k.integrations_textInput_apiUrl_placeholder],
  account_url: [k.integrations_textInput_accountUrl_label, k.integrations_textInput_accountUrl_placeholder],
  subdomain: [k.integrations_textInput_subdomain_label, k.integrations_textInput_subDomain_placeholder],
} as const satisfies Record<IntegrationConfigValue, unknown>;

/** In a low window the top of the form is out of sight by the time its button is pressed. */
const scrollIntoSight = (element: HTMLElement | null) => void element?.scrollIntoView({ block: 'nearest' });

function ConnectForm({ integration }: { integration: SupportedIntegration }) {
  const { name, displayName, isOAuth, configurationValues } = integration;
  // The user's own region is only the starting value. Later changes come from the select.
  const [region, setRegion] = useState(toAreaCodeRegion(useCurrentUser().getPhoneNumberRegion()));
  // A field that hasn't been touched has no entry; its input shows an empty text instead.
  const [values, setValues] = useState<ConfigValues>({});
  const [isConnecting, setIsConnecting] = useState(false);
  const [error, setError] = useState<string>();
  const { showSnackbar } = useSnackbar();
  // With OAuth only the account URL is asked for: ['key', 'account_url'] leaves ['account_url'],
  // and ['key'] leaves no field at all. Without OAuth every configured field is shown.
  const fields = configurationValues.filter((field) => !isOAuth || field === 'account_url');
  // False for OAuth, and otherwise empty-handed where no such text exists; the banner is left out
  // in both cases.
  const info = !isOAuth && findTranslation(`integrations_info_${name}`);

  async function connect() {
    // A form can also be submitted with Enter, so a second attempt is turned away here while the
    // first one runs.
    if (isConnecting) return;
    setIsConnecting(true);
    // Takes the old banner away. The next failure then mounts a new element, and its ref scrolls
    // it into view even if the message is the same as before.
    setError(undefined);
    try {
      // Pasted keys and addresses easily bring spaces or a line break along. Only the copy that is
      // sent is trimmed; the inputs keep what was typed.
      const trimmed = Object.fromEntries(Object.entries(values).map(([field, text]) => [field, text.trim()]));
      await connectIntegration(integration, trimmed, region);
    } catch (failure) {
      appLogger.error(`Could not connect ${name}`, failure);
      // Anything can be thrown, and only an Error is relied on for a message. Without one, the
      // general texts below step in.
      const reason = failure instanceof Error ? failure.message : undefined;
      const tryAgain = t(k.integrations_notification_errorConnectingIntegrationTryAgain_message, displayName);
      // Without OAuth the reason stays in the form beside the fields until the next attempt. With
      // OAuth it goes to a snackbar, and for a CRM that needs an account URL the reason is
      // replaced by the request to try again.
      if (!isOAuth) setError(reason ?? t(k.global_notification_errorSavingContentIntegration));
      else showSnackbar((!needsAccountUrl(integration) && reason) || tryAgain, NotificationTone.CRITICAL);
    }
    // Reached after success and failure alike, since the catch doesn't throw again.
    setIsConnecting(false);
  }

  return (
    <Form onSubmit={connect}>
      <SettingsCard>
        <HowItWorksCard textKey={`settingsIntegrations_howItWorks_description_${name}`} />
        {info && <InlineBanner tone={NotificationTone.INFO} message={t(info)} />}
        {error && (
          <div ref={scrollIntoSight}>
            <InlineBanner message={error} />
          </div>
        )}
        {fields.map((field) => (
          <TextInput
            key={field}
            id={field}
            label={t(FIELD_TEXTS[field][0])}
            placeholder={t(FIELD_TEXTS[field][1], name.toLowerCase())}
            value={values[field] ?? ''}
            onChange={(text) => setValues({ ...values, [field]: text })}
            required
            disabled={isConnecting}
            autoComplete="off"
            spellCheck={false}
          />
        ))}
        {!isOAuth && <AccessDataLink name={name} />}
        <AreaCodeSelect value={region} onChange={setRegion} crmName={displayName} />
        <Divider />
        <ConnectButton integration={integration} type="submit" loading={isConnecting} />
      </SettingsCard>
    </Form>
  );
}

/**
 * The translation itself holds the address. If there is no entry, or its text is empty or can't be
 * parsed as a URL, no link is drawn.
 */
function AccessDataLink({ name }: { name: string }) {
  const entry = findTranslation(`integrations_faqUrl_${name}`);
  const address = entry && t(entry);
  if (!address || !URL.canParse(address)) return null;
  // The event carries the translated address, so it can differ between languages.
  const track = () =>
    amplitudeTrack({
      name: 'External Link Clicked',
      properties: { type: 'integrations_faq', target_url: address },
    });
  return (
    <div>
      <ExternalTextLink to={address} onClick={track}>
        {t(k.settingsIntegrations_link_faq_text)}
      </ExternalTextLink>
    </div>
  );
}
