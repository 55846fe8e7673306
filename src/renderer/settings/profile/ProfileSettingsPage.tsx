/*
 * Shows the signed-in user's name, email, avatar, customer number, plan and app status, with links
 * out to the web app for account management and for booking more. All of it is read from the
 * store; nothing can be edited on the page itself. The debug block for test accounts follows below
 * the card.
 */
import { getInterfaceLanguage, k, t } from '@/i18n';
import { getWebuserAvatarUrl } from '@/renderer/contacts/getWebuserAvatarUrl';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { formatPersonName } from '@/renderer/core/crm/contactNames';
import { getAppBaseUrl } from '@/renderer/data';
import { useAccountFeatureFlags, useCurrentUser, useWebuser } from '@/renderer/store';
import {
  Divider,
  ExternalTextLink,
  ProfileBlock,
  SettingsCard,
  SettingsPageFrame,
  SettingsSection,
} from '@/renderer/ui';
import { ProfileDebugBlock } from './ProfileDebugBlock';

export function ProfileSettingsPage() {
  const user = useCurrentUser();
  const { webUserId } = user;
  // The web user is looked up by the current user's id and serves only the avatar, which is chosen
  // from both records.
  const webUser = useWebuser(webUserId);
  const { hasZelPbx } = useAccountFeatureFlags();
  // The plan carries its own names by language, so the interface language picks one here; only the
  // suffix after it comes from the translations.
  const planName = user.getPlan().displayName[getInterfaceLanguage()];
  // Called from the booking link's onClick, so the event counts clicks on the link, not finished
  // bookings.
  const trackBooking = () =>
    amplitudeTrack({
      name: 'App Upgrade Started',
      properties: { app_upgrade_source: 'desktop.settings_profile' },
    });

  // The booking address needs webUserId in two places: an id of 7 gives
  // /users/7/channels/dialog/book-app/7 after the base URL.
  return (
    <SettingsPageFrame
      title={t(k.settings_button_navigateToProfile_label)}
      actions={
        <ExternalTextLink to={`${getAppBaseUrl()}/personal-settings`}>
          {t(k.settingsProfile_button_accountManagement_label)}
        </ExternalTextLink>
      }
    >
      <SettingsCard>
        <ProfileBlock
          size="medium"
          title={formatPersonName(user.firstName, user.lastName)}
          subTitle={user.email}
          avatar={{ type: 'contact', size: 'large', src: getWebuserAvatarUrl(user, webUser) }}
        />
        <Divider />
        <SettingsSection
          title={t(k.settingsProfile_customerNumber_headline)}
          description={user.masterSipId}
        />
        <Divider />
        <SettingsSection
          title={t(k.settingsProfile_option_headline)}
          description={`${planName} ${t(k.settingsProfile_option_suffix)}`}
        >
          <ExternalTextLink
            to={`${getAppBaseUrl()}/users/${webUserId}/channels/dialog/book-app/${webUserId}`}
            onClick={trackBooking}
          >
            {t(k.settingsProfile_link_moreOption)}
          </ExternalTextLink>
        </SettingsSection>
        <Divider />
        <SettingsSection title={t(k.settingsProfile_AppStatus)} description={hasZelPbx ? 'zel' : 'classic'} />
      </SettingsCard>
      <ProfileDebugBlock />
    </SettingsPageFrame>
  );
}
