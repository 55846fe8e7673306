/*
 * Lets the user choose the theme and the language of the interface. Both go through the platform's
 * settings and neither keeps the choice in local state, so the controls show what is in force. The
 * theme is set directly, while a new language involves a confirmed restart and is saved for the
 * user as well.
 */
import { getInterfaceLanguage, isSupportedLanguage, k, t } from '@/i18n';
import { setUserLanguage } from '@/renderer/core/api';
import { appLogger } from '@/renderer/core/logging';
import { PlatformBridge, type ThemeSetting } from '@/renderer/core/platform';
import { useCurrentUser } from '@/renderer/store';
import { RadioCard, RadioGroup, Select, SettingsSection, useThemeSetting } from '@/renderer/ui';
import { useConfirmRestart } from './useConfirmRestart';

/**
 * A failure is only logged; the user gets no message.
 */
const changeTheme = (theme: ThemeSetting) =>
  PlatformBridge.settings.theme
    .setSetting(theme)
    .catch((error) => appLogger.error('Error changing current theme', error));

/**
 * The selected card comes from useThemeSetting, not from the click. A choice that could not be set
 * is therefore not marked as if it had been.
 */
export function AppearanceSetting() {
  return (
    <SettingsSection title={t(k.settingsPreferences_section_heading_appearance)}>
      <RadioGroup
        value={useThemeSetting()}
        onValueChange={changeTheme}
        ariaLabel={t(k.settings_buttongroup_appearance_system_label)}
      >
        <RadioCard
          value="system"
          label={t(k.settings_button_appearance_system_label)}
          image="./images/theme/system.svg"
          theme="dark"
        />
        <RadioCard
          value="light"
          label={t(k.settings_button_appearance_light_label)}
          image="./images/theme/light.svg"
          theme="light"
        />
        <RadioCard
          value="dark"
          label={t(k.settings_button_appearance_dark_label)}
          image="./images/theme/dark.svg"
          theme="dark"
        />
      </RadioGroup>
    </SettingsSection>
  );
}

/**
 * The keys are the values of the select and must be codes that isSupportedLanguage accepts, or
 * choosing the entry does nothing. The entries appear in this order.
 */
const LANGUAGE_NAMES = {
  DE: k.settingsPreference_text_languageOptionGerman_name,
  EN: k.settingsPreference_text_languageOptionEnglish_name,
};

export function LanguageSetting() {
  const { webUserId } = useCurrentUser();
  const confirmRestart = useConfirmRestart();
  const current = getInterfaceLanguage();

  function choose(language: string) {
    // The select hands over a plain string, and the first check narrows it to a language. The
    // second keeps a click on the current language from asking for a restart that would change
    // nothing.
    if (!isSupportedLanguage(language) || language === current) return;
    // The setting is given the confirmation and the saving as functions, so neither runs here: the
    // platform's side decides when to call them.
    PlatformBridge.settings.preferredLanguage.setSetting(language, confirmRestart, () =>
      setUserLanguage(webUserId, language),
    );
  }

  // Bound to the current language, so after a declined restart it still shows the old one.
  return (
    <SettingsSection title={t(k.settingsPreferences_section_heading_language)}>
      <Select value={current} onChange={choose}>
        <Select.Trigger ariaLabel={t(k.settingsPreferences_section_select_language_label)}>
          {t(LANGUAGE_NAMES[current])}
        </Select.Trigger>
        <Select.List>
          {Object.entries(LANGUAGE_NAMES).map(([language, name]) => (
            <Select.List.Item key={language} value={language}>
              {t(name)}
            </Select.List.Item>
          ))}
        </Select.List>
      </Select>
    </SettingsSection>
  );
}
