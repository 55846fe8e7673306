/*
 * Draws the two marks that go with an integration, its logo and the badge for its connection. Both
 * read what they need, the theme, the network and the pending integrations, through hooks, so
 * callers pass only the integration or the connection.
 */
import { k, t } from '@/i18n';
import { SolidIcons } from '@/renderer/assets/icons';
import type { ConnectedIntegration, SupportedIntegration } from '@/renderer/data';
import { integrationLogoForTheme, isIntegrationPending, useAppSelector } from '@/renderer/store';
import { Badge, useNetworkStatus, useTheme } from '@/renderer/ui';
import { TEAMS } from '../teams/useTeamsPresenceIntegration';

type IntegrationLogoProps = {
  integration: SupportedIntegration;
  size: number;
  /**
   * Takes the logo made for the dark theme, whatever theme the app is in.
   */
  isOnButton?: boolean;
  /**
   * Gives the image an alternative text. Without it the text is empty, and screen readers skip the
   * image.
   */
  isNamed?: boolean;
};

/** Stands beside the name, and is left out where it couldn't be loaded. */
export function IntegrationLogo({ integration, size, isOnButton, isNamed }: IntegrationLogoProps) {
  const theme = useTheme();
  const { isNetworkOnline } = useNetworkStatus();
  // Drawn from the app's own icons, so unlike the others it needs no network.
  if (integration.name === TEAMS) return <SolidIcons.MsTeams size={size} />;
  const logo = integrationLogoForTheme(integration, isOnButton ? 'dark' : theme);
  const alt = isNamed ? `${integration.displayName} Logo` : '';
  return logo && isNetworkOnline ? <img src={logo} alt={alt} width={size} height={size} /> : null;
}

/** The health of a connection. */
export function IntegrationStatusBadge({ connection }: { connection: ConnectedIntegration }) {
  const isSyncing = useAppSelector((state) =>
    isIntegrationPending(state.integrations.pendingIntegrations)(connection),
  );
  // Comes before the sync check: a connection that needs a new login shows the error even while it
  // is pending.
  if (connection.authenticationRequired)
    return <Badge type="error" label={t(k.global_text_phoneStatusError)} />;
  if (isSyncing) return <Badge type="connecting" label={t(k.global_text_statusIntegrationLoading)} />;
  return <Badge type="connected" label={t(k.global_text_statusIntegrationConnected)} />;
}
