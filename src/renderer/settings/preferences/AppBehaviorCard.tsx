/*
 * Groups the switches for how the app starts and what happens to the phones when it goes offline.
 * Start settings are kept by the platform and appear only where it supports them; the offline
 * setting is saved with the user and depends on the account.
 */
import { k, t } from '@/i18n';
import { PlatformBridge } from '@/renderer/core/platform';
import { updateUser, useAccountFeatureFlags, useCurrentUser, useDevicesState } from '@/renderer/store';
import { Divider, SettingsCard, SettingsSection, Switch, useOptimisticValue } from '@/renderer/ui';
import { SwitchList } from '../SwitchList';
import { usePlatformSetting } from '../usePlatformSetting';

export function AppBehaviorCard() {
  const { hasZelPbx } = useAccountFeatureFlags();
  return (
    <SettingsCard title={t(k.settingsPreferences_section_appBehavior_heading)}>
      {PlatformBridge.settings.launchOnStartup.supported() && (
        <>
          <AutoLaunchSection />
          <Divider />
        </>
      )}
      {!hasZelPbx && <OfflineBehaviorSection />}
    </SettingsCard>
  );
}

/**
 * The second switch depends on the first: it can be used only while autostart is on, and each
 * change of autostart turns it off.
 */
function AutoLaunchSection() {
  const { launchOnStartup, minimized } = PlatformBridge.settings;
  const autostart = usePlatformSetting(launchOnStartup, false, 'autostart setting');
  const inBackground = usePlatformSetting(minimized, false, 'start minimized setting');

  // Runs for both directions. Switching autostart on also shows the background start as off, so
  // the user has to choose it anew each time.
  function setAutostart(isOn: boolean) {
    // The change is not awaited, so the other switch follows at once.
    void autostart.change(isOn);
    // The shell resets it too.
    inBackground.show(false);
  }

  return (
    <SwitchList title={t(k.settingsPreferences_section_heading_autoLaunch)}>
      <Switch
        label={t(k.settingsPreferences_checkbox_autoLaunchAppOption_label, PlatformBridge.productName())}
        checked={autostart.value}
        onChange={setAutostart}
      />
      {minimized.supported() && (
        <Switch
          label={t(
            k.settingsPreferences_checkbox_autoBackgroundLaunchAppOption_label,
            PlatformBridge.productName(),
          )}
          checked={inBackground.value}
          disabled={!autostart.value}
          onChange={inBackground.change}
        />
      )}
    </SwitchList>
  );
}

/**
 * Applies to the user, not to this computer alone, as it is stored in the user's document.
 */
function OfflineBehaviorSection() {
  const user = useCurrentUser();
  const { devices } = useDevicesState();
  // A user who has never set it counts as off.
  const [turnsOffline, setTurnsOffline] = useOptimisticValue(
    user.turnPhonesOfflineOnDisconnect ?? false,
    (isOn) => updateUser(user.id, { turnPhonesOfflineOnDisconnect: isOn }),
    { logMessage: 'Failed to save turnPhonesOfflineOnDisconnect' },
  );
  // One device on another platform is enough to lock the switch: "Desktop" alone leaves it usable,
  // "Desktop" plus any other doesn't. With no devices in the store it is usable too. Locking it
  // doesn't change the stored value.
  return (
    <SettingsSection title={t(k.settingsPreferences_section_offlineBehavior_heading)}>
      <Switch
        label={t(k.settingsPreferences_section_offlineBehavior_label)}
        subline={t(
          k.settingsPreferences_section_offlineBehavior_description_productPlaceholder,
          PlatformBridge.productName(),
        )}
        checked={turnsOffline}
        disabled={devices.some(({ platform }) => platform !== 'Desktop')}
        onChange={setTurnsOffline}
      />
    </SettingsSection>
  );
}
