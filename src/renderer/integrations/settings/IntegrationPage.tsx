/*
 * Frames the connect page and the detail page of an integration, and holds the parts they share:
 * the upgrade banner, the card with instructions and the two buttons. The frame changes with the
 * setup, where the back link, badge and banner give way to buttons at the bottom. On mounting it
 * may move the focus to its title, so a page that should announce itself has to mount the frame
 * anew. The connect and disconnect buttons only set a look; what they do comes from the caller.
 */
import DOMPurify from 'dompurify';
import { type ComponentProps, type ReactNode, useEffect, useRef } from 'react';
import { findTranslation, k, t } from '@/i18n';
import { openBookingPage } from '@/renderer/ai/quota/useAiQuota';
import { amplitudeTrack } from '@/renderer/core/analytics';
import type { ConnectedIntegration, SupportedIntegration } from '@/renderer/data';
import { canLogCalls, useGuardedNavigate, useIntegrationsState } from '@/renderer/store';
import { BackLink, Button, ButtonSize, ButtonType, InlineBanner, NotificationTone } from '@/renderer/ui';
import { IntegrationLogo, IntegrationStatusBadge } from './IntegrationMarks';
import styles from './IntegrationPage.module.css';
import { useIntegrationConnectedNotice } from './useIntegrationConnectedNotice';
import { useIntegrationPaths } from './useIntegrationPaths';

type IntegrationPageProps = {
  integration: SupportedIntegration;
  /**
   * Left out on the connect page. Besides the badge, it decides how the setup's second button is
   * worded.
   */
  connection?: ConnectedIntegration;
  /** In the setup, the button that goes on to the app. */
  nextStep?: () => void;
  children: ReactNode;
};

/** The frame of one integration's pages: the way back, logo, name and health. */
export function IntegrationPage({ integration, connection, nextStep, children }: IntegrationPageProps) {
  const { isSetup, list } = useIntegrationPaths();
  const navigate = useGuardedNavigate();
  useIntegrationConnectedNotice();
  // The upgrade banner is held back while a login is needed, so it doesn't compete with the
  // request to reconnect. Without a connection that check gives undefined, and the banner may
  // show.
  return (
    <div className={styles.page}>
      {!isSetup && <BackLink to={list} text={t(k.global_button_back_label)} />}
      <h2 ref={useTitleFocus()} tabIndex={-1} className={styles.heading}>
        <IntegrationLogo integration={integration} size={28} />
        {integration.displayName}
        {connection && !isSetup && <IntegrationStatusBadge connection={connection} />}
      </h2>
      {!isSetup && !connection?.authenticationRequired && <UpgradeBanner integration={integration} />}
      {children}
      {isSetup && (
        <div className={styles.buttons}>
          {nextStep && (
            <Button buttonType={ButtonType.PRIMARY} onClick={nextStep}>
              {t(k.global_button_saveSettingsAndStart_label)}
            </Button>
          )}
          <Button buttonType={ButtonType.QUIET} onClick={() => navigate(list, false)}>
            {t(
              connection
                ? k.integration_connect_more_integrations
                : k.settingsIntegrations_detail_backButtonSetup_label,
            )}
          </Button>
        </div>
      )}
    </div>
  );
}

/**
 * A new connection brings another page, and so does its end. The title tells which, so it takes the focus of the button
 * that has gone.
 */
function useTitleFocus() {
  const title = useRef<HTMLHeadingElement>(null);
  // Runs once per mount, which is why the detail page gives the frame a key.
  useEffect(() => {
    // When a focused button is removed, the focus falls back to the body, which contains the
    // title, so the title takes it. The same goes for a focus left in an element that is closing.
    // A control that is still in use elsewhere doesn't contain the title and keeps its focus. The
    // heading's tabIndex of -1 is what lets a script focus it.
    const focused = document.activeElement;
    // The question whether to disconnect may still fade out.
    if (focused?.contains(title.current) || focused?.closest('[data-closed]')) title.current?.focus();
  }, []);
  return title;
}

/** For a plan that only reads contacts from a CRM that could do more. */
function UpgradeBanner({ integration }: { integration: SupportedIntegration }) {
  const { grantedFeatures } = useIntegrationsState();
  // One granted feature without CONTACT in its name, such as CALL_EVENT, is enough to hide the
  // banner. With no granted features at all, some gives false and the banner shows.
  if (!canLogCalls(integration) || grantedFeatures.some((grant) => !grant.includes('CONTACT'))) return null;

  function startIntegrationsUpgrade() {
    amplitudeTrack({
      name: 'App Upgrade Started',
      properties: { app_upgrade_source: 'desktop.settings_integrations' },
    });
    openBookingPage();
  }

  return (
    <InlineBanner
      tone={NotificationTone.INFO}
      message={t(k.integrationsView_integrations_banner_infotext)}
      actions={
        <Button buttonSize={ButtonSize.SMALL} onClick={startIntegrationsUpgrade}>
          {t(k.global_upsell_action_label)}
        </Button>
      }
    />
  );
}

/** Not every integration has such a text. */
export function HowItWorksCard({ textKey }: { textKey: string }) {
  // The caller builds the key from the integration's name, so a missing entry is an ordinary case
  // and draws nothing.
  const entry = findTranslation(textKey);
  if (!entry) return null;
  // The text brings its own markup, so it is set as HTML and has to pass through here first. Of
  // the tags only these five stay; a link, for example, loses its tag but keeps its words. A
  // translation that needs another tag has to have it added here.
  const html = DOMPurify.sanitize(t(entry), {
    ALLOWED_TAGS: ['strong', 'li', 'ul', 'i', 'br'],
    ALLOWED_ATTR: ['class'],
  });
  // biome-ignore lint/security/noDangerouslySetInnerHtml: nothing but text formats is left of it.
  return <div className={styles.howItWorks} dangerouslySetInnerHTML={{ __html: html }} />;
}

/**
 * The button's props are spread after the defaults, so a caller can override type and size. A
 * className passed in replaces the one set here and isn't added to it.
 */
type ConnectButtonProps = ComponentProps<typeof Button> & { integration: SupportedIntegration };

/**
 * Medium where it ends a form with typed access data, small where OAuth needs little or no input.
 */
export const ConnectButton = ({ integration, ...button }: ConnectButtonProps) => (
  <Button
    buttonType={ButtonType.PRIMARY}
    buttonSize={integration.isOAuth ? ButtonSize.SMALL : ButtonSize.MEDIUM}
    className={styles.connect}
    {...button}
  >
    <IntegrationLogo integration={integration} size={20} isOnButton isNamed />
    {t(k.global_button_connectWithVariable_label, integration.displayName)}
  </Button>
);

/**
 * Asks no question of its own. A caller that wants one has to open it from onClick, as
 * DisconnectSection does.
 */
export const DisconnectButton = (button: ComponentProps<typeof Button>) => (
  <Button critical buttonSize={ButtonSize.SMALL} className={styles.disconnect} {...button}>
    {t(k.global_button_disconnect_label)}
  </Button>
);
