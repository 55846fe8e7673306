/*
 * Lays out the preferences page: a display card, the app behavior card and a notifications card
 * over a footer with version and legal links. The badge switch is wired up right here, reading its
 * value from the settings state and dispatching the change, while the other settings are
 * components that look after themselves. What the platform bridge supports decides on the theme
 * and language rows, and the kind of app decides which notification section is mounted.
 */
import { k, t } from '@/i18n';
import { isDesktopApp, PlatformBridge } from '@/renderer/core/platform';
import { getBuildSettings, getPrivacyPolicyUrl, getTermsUrl } from '@/renderer/data';
import { setBadgeEnabled, useAppDispatch, useSettingsState } from '@/renderer/store';
import {
  Divider,
  ExternalTextLink,
  SettingsCard,
  SettingsPageFrame,
  SettingsSection,
  Switch,
} from '@/renderer/ui';
import { AppBehaviorCard } from './AppBehaviorCard';
import { AppearanceSetting, LanguageSetting } from './DisplaySettings';
import { ContactNameFormatSetting, SortContactsBySetting } from './NameSettings';
import { NotificationPermissionSection, OsNotificationSettingsSection } from './NotificationSections';
import styles from './PreferencesSettingsPage.module.css';

/**
 * The theme and language rows each bring their divider in the same fragment. Where neither is
 * supported, the card begins with the contact name format and has no stray line above it.
 */
export function PreferencesSettingsPage() {
  const dispatch = useAppDispatch();
  // The switch shows the store's value and keeps none of its own here, so the dispatch in its
  // onChange is what moves it.
  const { isBadgeEnabled } = useSettingsState();
  const { theme, preferredLanguage } = PlatformBridge.settings;
  // The reduced motion hint holds its divider inside its wrapper, so that a style on the wrapper
  // governs text and line together.
  return (
    <SettingsPageFrame title={t(k.settings_button_navigateToPreferences)}>
      <SettingsCard title={t(k.settingsPreferences_display_title)}>
        {theme.supported() && (
          <>
            <AppearanceSetting />
            <Divider />
          </>
        )}
        {preferredLanguage.supported() && (
          <>
            <LanguageSetting />
            <Divider />
          </>
        )}
        <ContactNameFormatSetting />
        <Divider />
        <SortContactsBySetting />
        <div className={styles.reducedMotionHint}>
          <Divider />
          <SettingsSection
            title={t(k.global_text_accessibility_feature)}
            description={t(k.settingsPreferences_section_accessibility_reducedMotion)}
          />
        </div>
      </SettingsCard>
      <AppBehaviorCard />
      <SettingsCard title={t(k.settingsPreferences_section_notifications_heading)}>
        <SettingsSection title={t(k.settingsPreferences_section_badgeEnabled_heading)}>
          <Switch
            label={t(k.settingsPreferences_section_badgeEnabled_label)}
            subline={t(k.settingsPreferences_section_badgeEnabled_description)}
            checked={isBadgeEnabled}
            onChange={(isOn) => dispatch(setBadgeEnabled(isOn))}
          />
        </SettingsSection>
        <Divider />
        {isDesktopApp() ? <OsNotificationSettingsSection /> : <NotificationPermissionSection />}
      </SettingsCard>
      <Footer />
    </SettingsPageFrame>
  );
}

/** Names the front end's version; the desktop shell has one of its own. */
const Footer = () => (
  <footer className={styles.footer}>
    <span>
      {new Date().getFullYear()} {PlatformBridge.productName()} | Version{' '}
      {getBuildSettings().VITE_APP_VERSION}
    </span>
    <div className={styles.legalLinks}>
      <ExternalTextLink to={getTermsUrl()}>{t(k.global_link_TermsAndConditions)}</ExternalTextLink>
      <ExternalTextLink to={getPrivacyPolicyUrl()}>{t(k.global_link_privacyPolicy)}</ExternalTextLink>
    </div>
  </footer>
);
