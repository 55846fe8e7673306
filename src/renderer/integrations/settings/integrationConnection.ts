import { k, t } from '@/i18n';
import { isHttpsUrl } from '@/renderer/contacts/webAddresses';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { integrationPlatformService } from '@/renderer/core/crm/integrationPlatformService';
import { isNotConnectedError } from '@/renderer/core/crm/platformErrors';
import { PlatformBridge } from '@/renderer/core/platform';
import { within } from '@/renderer/core/waiting';
import type { IntegrationConfigValue, SupportedIntegration } from '@/renderer/data';
import { needsAccountUrl } from '@/renderer/store';

export type ConfigValues = Partial<Record<IntegrationConfigValue, string>>;

/** The platform asks the CRM before it answers. */
const PLATFORM_LIMIT_MS = 30_000;

const withinLimit = <Result>(request: Promise<Result>) =>
  within(PLATFORM_LIMIT_MS, request, () => {
    throw new Error(t(k.global_notification_genericError));
  });

/** Throws with a message for the user. */
export function buildIntegrationCredentials(
  { configurationValues: asked }: Pick<SupportedIntegration, 'configurationValues'>,
  { url = '', username = '', key = '' }: ConfigValues,
): { key: string; url: string } {
  if (url && !isHttpsUrl(url)) {
    const cause = t(k.integrations_notification_errorInvalidUrl_title);
    throw new Error(t(k.integrations_notification_errorInvalidUrl_message), { cause });
  }
  if (!asked.includes('key')) return { key: '', url };
  const parts = asked.includes('username') ? [username, key] : [key];
  if (parts.includes('')) throw new Error('Missing Input');
  return { key: parts.join(':'), url };
}

/**
 * Opens the CRM's consent page, or hands the typed credentials to the platform.
 * Either way the connection exists only once its document arrives.
 */
export async function connectIntegration(
  integration: SupportedIntegration,
  values: ConfigValues,
  region: string,
) {
  const { name } = integration;
  amplitudeTrack({
    name: 'Integration Connect Button Clicked',
    properties: { integration_name: name, action_origin: 'user_integrations', region },
  });
  if (integration.isOAuth) {
    const domain = needsAccountUrl(integration) ? (values.account_url ?? '') : undefined;
    const address = await withinLimit(integrationPlatformService.getAuthSessionUrl(name, domain, region));
    // A browser opens a window only for some seconds after a click, and blocks a later one without a word.
    if (PlatformBridge.platform() === 'web' && navigator.userActivation?.isActive === false) {
      const { displayName } = integration;
      throw new Error(t(k.integrations_notification_errorConnectingIntegrationTryAgain_message, displayName));
    }
    PlatformBridge.openInBrowser(address);
    return;
  }
  const credentials = buildIntegrationCredentials(integration, values);
  await withinLimit(integrationPlatformService.addIntegration({ name, ...credentials }, integration, region));
}

export async function disconnectIntegration(name: string): Promise<void> {
  amplitudeTrack({
    name: 'Integration Disconnect Button Clicked',
    properties: { integration_name: name, action_origin: 'user_integrations' },
  });
  await withinLimit(integrationPlatformService.deleteIntegration(name)).catch((error) => {
    // Another window may have been quicker.
    if (!isNotConnectedError(error)) throw error;
  });
}
