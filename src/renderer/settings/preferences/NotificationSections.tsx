/*
 * Renders the call notifications section of the preferences in two variants that share one titled
 * frame. One offers just a link to the operating system's own settings, the other follows the
 * permission state and changes description, badge and control with it. PreferencesSettingsPage
 * mounts one of the two, depending on whether it runs in the desktop app.
 */
import type { ReactNode } from 'react';
import { k, t } from '@/i18n';
import { getOsNotificationSettingsUrl } from '@/renderer/core/platform';
import { Button, ButtonSize, ExternalTextLink, SettingsSection } from '@/renderer/ui';
import { PermissionStatusBadge } from '../PermissionStatusBadge';
import { useNotificationPermission } from '../useNotificationPermission';

export function OsNotificationSettingsSection() {
  const address = getOsNotificationSettingsUrl();
  // Without an address there is nothing to link to, so the section goes as a whole, heading
  // included.
  if (!address) return null;
  return (
    <CallNotifications>
      <ExternalTextLink to={address}>
        {t(k.settingsPreferences_button_enableNotifications_label)}
      </ExternalTextLink>
    </CallNotifications>
  );
}

export function NotificationPermissionSection() {
  const [permission, ask] = useNotificationPermission();
  // With 'granted' or null the description stays undefined, which lets CallNotifications fall back
  // to its default text. 'prompt' gets the button but no badge, 'denied' gets the badge and the
  // help link.
  const isMissing = permission === 'prompt' || permission === 'denied';
  return (
    <CallNotifications
      description={isMissing ? t(k.global_appBanner_permissions_notificationDenied_label) : undefined}
      badge={permission && permission !== 'prompt' && <PermissionStatusBadge permission={permission} />}
    >
      {permission === 'prompt' && (
        <Button buttonSize={ButtonSize.SMALL} onClick={ask}>
          {t(k.global_appBanner_button_permissionPrompt_label)}
        </Button>
      )}
      {permission === 'denied' && (
        <ExternalTextLink to={t(k.global_faq_notificationDenied_url)}>
          {t(k.settingsPreferences_enableNotifications_helpcenter_button_label)}
        </ExternalTextLink>
      )}
    </CallNotifications>
  );
}

type CallNotificationsProps = { description?: string; badge?: ReactNode; children: ReactNode };

const CallNotifications = ({
  description = t(k.settingsPreferences_text_enableNotificationsDescription),
  badge,
  children,
}: CallNotificationsProps) => (
  <SettingsSection
    title={t(k.settingsPreferences_section_heading_callNotifications)}
    description={description}
    badge={badge}
  >
    {children}
  </SettingsSection>
);
