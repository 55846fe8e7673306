/*
 * Picks one banner out of several conditions that may hold at the same time. Each hook turns its
 * own state into an element or into something falsy, and StatusBanner shows the first element in
 * order of rank. A lost network or telephony connection comes first and is also passed to the info
 * notice, which uses it to forget that it was closed. The refresh function for the extension comes
 * from the parent and serves both the telephony and the extension banner.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { getInterfaceLanguage, k, t } from '@/i18n';
import { useInvalidFavorites } from '@/renderer/contacts/favorites/useInvalidFavorites';
import { IntegrationErrorBanner } from '@/renderer/contacts/IntegrationErrorBanner';
import { useIntegrationsWithErrorStatus } from '@/renderer/contacts/useIntegrationsWithErrorStatus';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { PlatformBridge } from '@/renderer/core/platform';
import { useTeamsPresenceIntegration } from '@/renderer/integrations/teams/useTeamsPresenceIntegration';
import {
  areAllPhonesOffline,
  showDialog,
  useAccountFeatureFlags,
  useAppDispatch,
  useCurrentUser,
  useExtensionsState,
  useFeatureFlags,
  useIntegrationsState,
  usePhonesState,
} from '@/renderer/store';
import { SessionConnectionStatus } from '@/renderer/telephony/contracts';
import { useMultiCall } from '@/renderer/telephony/react';
import { Button, ButtonSize, InlineBanner, NotificationTone, Spinner, useNetworkStatus } from '@/renderer/ui';
import styles from './StatusBanner.module.css';
import { useNeedsAppExtension } from './useAppExtension';
import { useInAppInfo } from './useInAppInfo';

type StatusBannerProps = { refreshExtension: () => Promise<void> };

/** The one standing condition that matters most right now. */
export function StatusBanner({ refreshExtension }: StatusBannerProps) {
  // The array calls both hooks before find looks at the results. Chaining them with || would skip
  // the second hook while the first has a banner, and React needs the same hooks in each render.
  // Without network, the offline notice therefore hides the lost session that usually comes with
  // it.
  const connection = [useOfflineBanner(), useTelephonyBanner(refreshExtension)].find(Boolean);
  // The order is the rank. With a missing extension and one invalid favorite, the extension banner
  // shows; once the extension is there, the next render falls through to the favorites. The
  // connection has to be worked out beforehand because useInfoBanner takes it as an argument.
  const content = [
    connection,
    useInfoBanner(!!connection),
    useExtensionBanner(refreshExtension),
    useIntegrationBanner(),
    useFavoritesBanner(),
    usePhonesBanner(),
    useTeamsBanner(),
  ].find(Boolean);
  return content ? <div className={styles.banner}>{content}</div> : null;
}

const action = (label: string, onClick: () => void): ReactNode => (
  <Button buttonSize={ButtonSize.SMALL} onClick={onClick}>
    {label}
  </Button>
);

function useOfflineBanner(): ReactNode {
  const { isNetworkOnline } = useNetworkStatus();
  // Online this is false rather than an element, which find(Boolean) passes over.
  return !isNetworkOnline && <InlineBanner message={t(k.global_notification_errorOffline)} />;
}

function useTelephonyBanner(refreshExtension: () => Promise<void>): ReactNode {
  const { sessionConnectionStatus, getEngine, reconnectSession } = useMultiCall();
  // Remembers a loss until the session is CONNECTED again. Without it, the first connection after
  // the start would look the same as a reconnection and show the spinner.
  const [wasLost, setWasLost] = useState(false);
  const isLost = sessionConnectionStatus === SessionConnectionStatus.DISCONNECTED;
  const isConnected = sessionConnectionStatus === SessionConnectionStatus.CONNECTED;
  // Set during render, so React renders again before anything outdated is shown. It settles after
  // one pass: DISCONNECTED sets true, and then only CONNECTED counts; CONNECTED sets false, and
  // then only DISCONNECTED counts. States in between leave the value alone.
  if (wasLost ? isConnected : isLost) setWasLost(isLost);

  if (!wasLost) return null;
  // Lost before, but no longer DISCONNECTED and not yet CONNECTED: an attempt is under way, so
  // there is a spinner and no button.
  if (!isLost) {
    return (
      <div className={styles.reconnecting}>
        <Spinner size="small" text={t(k.global_notification_reconnectingWebsocket)} />
      </div>
    );
  }
  // The engine is asked at the click, not at render. For zel, new credentials are requested as
  // well, but the reconnection starts without waiting for them.
  const reconnect = action(t(k.global_button_reconnectSocket_label), () => {
    if (getEngine() === 'zel') void refreshExtension();
    void reconnectSession();
  });
  // This engine gets the short message with the reconnect button only; the others also get a link
  // to the help on firewalls.
  if (getEngine() === 'corvex') {
    return <InlineBanner message={t(k.global_notification_errorTryingToReconnect)} actions={reconnect} />;
  }
  return (
    <InlineBanner
      title={t(k.global_notification_sipConnection_offline_title)}
      message={t(k.global_notification_sipConnection_offline_description)}
      actions={
        <>
          {action(t(k.global_faq_label), () =>
            PlatformBridge.openInBrowser(t(k.call_notification_actions_faqLink_firewall)),
          )}
          {reconnect}
        </>
      }
    />
  );
}

/** Closed, the notice stays away until a lost connection has taken its place. */
function useInfoBanner(isOutranked: boolean): ReactNode {
  const user = useCurrentUser();
  const { isTestAccount } = useFeatureFlags();
  const { connectedIntegrations } = useIntegrationsState();
  const { phones } = usePhonesState();
  const [isClosed, setIsClosed] = useState(false);
  // The hook chooses the notice by account, product, CRMs and phone registrars, so it may change
  // or vanish when integrations or phones are loaded.
  const info = useInAppInfo({
    isTestAccount: !!isTestAccount,
    product: user.product,
    crms: connectedIntegrations.map(({ name }) => name),
    registrars: phones.map(({ registrar }) => registrar),
  });
  // Example: the user closes the notice, then the network drops. The flag is cleared while the
  // connection banner has the place, and the notice is back once the connection is. It ends after
  // one more pass, since isClosed is false by then.
  if (isClosed && isOutranked) setIsClosed(false);
  if (!info || isClosed) return null;

  const language = getInterfaceLanguage();
  // A notice without a link in the interface language gets no button. One with a link but no text
  // for it falls back to the general label.
  const link = info.link?.[language];
  return (
    <InlineBanner
      tone={info.type}
      message={info.message[language]}
      handleClose={() => setIsClosed(true)}
      actions={
        link &&
        action(info.linkText?.[language] ?? t(k.global_link_readMore_label), () =>
          PlatformBridge.openInBrowser(link),
        )
      }
    />
  );
}

function useExtensionBanner(refreshExtension: () => Promise<void>): ReactNode {
  const { appExtension, lastFetched } = useExtensionsState();
  const isNeeded = useNeedsAppExtension();
  // Until lastFetched is set, a missing extension may simply not have arrived, so there is nothing
  // to report yet.
  if (!isNeeded || appExtension || !lastFetched) return null;
  return (
    <InlineBanner
      message={t(k.global_notifications_errorAppExtension)}
      actions={action(t(k.settingsIntegrations_button_reconnect_label), () => void refreshExtension())}
    />
  );
}

function useIntegrationBanner(): ReactNode {
  const { integrationsString } = useIntegrationsWithErrorStatus();
  // With no names the string is empty, hence falsy, and the next condition gets its turn.
  return integrationsString && <IntegrationErrorBanner names={integrationsString} />;
}

function useFavoritesBanner(): ReactNode {
  const { invalidFavorites, deleteInvalidFavorites } = useInvalidFavorites();
  const count = invalidFavorites.length;
  if (count === 0) return null;
  // Singular and plural are separate texts, chosen by the count alone; zero has already returned
  // above.
  const message =
    count === 1
      ? k.global_text_favoritesBanner_description_singular
      : k.global_text_favoritesBanner_description_plural;
  return (
    <InlineBanner
      tone={NotificationTone.WARNING}
      message={t(message, count)}
      actions={action(t(k.global_favoritesBanner_action), deleteInvalidFavorites)}
    />
  );
}

function usePhonesBanner(): ReactNode {
  const { hasZelPbx } = useAccountFeatureFlags();
  const { phones, lastFetched } = usePhonesState();
  const dispatch = useAppDispatch();
  // Says nothing before the phones have been fetched, and nothing at all for accounts with
  // hasZelPbx.
  if (hasZelPbx || !lastFetched || !areAllPhonesOffline(phones)) return null;
  return (
    <InlineBanner
      message={t(
        k.settingsPhonesDetail_connection_all_disconnected_error_banner_productPlaceholder,
        PlatformBridge.productName(),
      )}
      actions={action(t(k.global_button_openTelephonySettings_label), () =>
        dispatch(showDialog({ type: 'settings', subPath: 'phone' })),
      )}
    />
  );
}

function useTeamsBanner(): ReactNode {
  // This only creates the element. It mounts, and its effect runs, if StatusBanner picks it.
  return useTeamsPresenceIntegration().reconnect && <TeamsReconnectBanner />;
}

/** A component, so that it counts as shown only when no other condition outranks it. */
function TeamsReconnectBanner() {
  const dispatch = useAppDispatch();
  useEffect(() => amplitudeTrack({ name: 'Teams Scope Reconnect Banner Shown' }), []);
  return (
    <InlineBanner
      title={t(k.global_notifications_teamsScopeReconnect_title)}
      message={t(k.global_notifications_teamsScopeReconnect_description)}
      actions={action(t(k.global_notifications_teamsScopeReconnect_button), () => {
        amplitudeTrack({ name: 'Teams Scope Reconnect Banner CTA Clicked' });
        dispatch(showDialog({ type: 'settings', subPath: 'integrations/MICROSOFT_TEAMS/detail' }));
      })}
    />
  );
}
