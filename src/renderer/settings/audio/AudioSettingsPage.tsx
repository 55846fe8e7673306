/*
 * Lays out the audio settings: a card for devices, headset and ringtone, and a card for voice
 * processing. The page hands its fields no more than a placeholder text. Each section reads
 * devices, permission and settings through hooks and dispatches the user's choice to the store, so
 * sections affect each other through that shared state and not through props. The headset section
 * appears only where the platform bridge reports HID support.
 */
import { useEffect } from 'react';
import { k, t } from '@/i18n';
import { RINGTONES } from '@/renderer/assets/ringtones';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { appLogger } from '@/renderer/core/logging';
import { getWebAddress } from '@/renderer/core/paths';
import { PlatformBridge } from '@/renderer/core/platform';
import {
  updateAiNoiseSuppression,
  updateAutoGainControlEnabled,
  updateCurrentRingtone,
  updateEchoCancellationEnabled,
  updateNoiseSuppression,
  updateRingtoneMuted,
  useAppDispatch,
  useSettingsState,
} from '@/renderer/store';
import { useMediaDevices } from '@/renderer/telephony/react';
import {
  Button,
  ButtonSize,
  Divider,
  ExternalTextLink,
  InlineBanner,
  NotificationTone,
  Select,
  SettingsCard,
  SettingsPageFrame,
  Switch,
} from '@/renderer/ui';
import { AdditionalDeviceFields, FieldWithTest, MicrophoneField, SpeakerField } from './DeviceFields';
import { HeadsetFields } from './HeadsetFields';
import { RingtoneTestButton } from './RingtoneTestButton';
import { useAudioDevices } from './useAudioDevices';

export function AudioSettingsPage() {
  const { micPermission } = useMediaDevices();
  // Any state but `granted`, null included, gives the text about the missing permission. The
  // microphone and the speaker field share the result.
  const placeholder = t(
    micPermission === 'granted'
      ? k.global_select_audioInput_placeholder
      : k.settings_audio_select_permissionRequired_placeholder,
  );
  return (
    <SettingsPageFrame
      title={t(k.settings_button_navigateToAudioSettings_label)}
      actions={
        <ExternalTextLink to={getWebAddress('audioHelp')}>
          {t(k.audioSettings_externalLink_label)}
        </ExternalTextLink>
      }
    >
      <SettingsCard title={t(k.audioSettings_headline_devices_label)}>
        <PermissionBanner />
        <MicrophoneField placeholder={placeholder} />
        <SpeakerField placeholder={placeholder} />
        <Divider />
        {PlatformBridge.settings.hid.supported() && (
          <>
            <HeadsetFields />
            <Divider />
          </>
        )}
        <AdditionalDeviceFields />
        <Divider />
        <RingtoneFields />
      </SettingsCard>
      <VoiceProcessingCard />
    </SettingsPageFrame>
  );
}

/**
 * Explains a missing microphone permission and offers the one step that can still help: the
 * browser's prompt, or a help page once asking is no longer possible.
 */
function PermissionBanner() {
  const { micPermission, requestMicPermission } = useMediaDevices();
  const { microphone } = useAudioDevices();
  // Null shows no banner, just like `granted`. What remains is `prompt` or a refusal.
  if (micPermission === null || micPermission === 'granted') return null;
  // Decides tone, button text and action together, so the three must stay in step. With `prompt`
  // the banner is a warning and its button asks for the permission; otherwise it is critical and
  // its button opens the help page, because a browser does not prompt again after a refusal.
  const canAsk = micPermission === 'prompt';
  const act = () =>
    canAsk
      ? requestMicPermission(microphone?.id)
      : PlatformBridge.openInBrowser(t(k.global_faq_microphoneDenied_url));
  return (
    <InlineBanner
      tone={canAsk ? NotificationTone.WARNING : NotificationTone.CRITICAL}
      message={t(k.global_appBanner_permissions_audioDenied_label)}
      actions={
        <Button buttonSize={ButtonSize.SMALL} onClick={act}>
          {t(
            canAsk
              ? k.global_appBanner_button_permissionPrompt_label
              : k.settingsPreferences_enableNotifications_helpcenter_button_label,
          )}
        </Button>
      }
    />
  );
}

/**
 * Mutes, chooses and tests the ringtone. `currentRingtone` is the stored source, while `ringtone`
 * is the entry that `useAudioDevices` settled on; the two can differ.
 */
function RingtoneFields() {
  const dispatch = useAppDispatch();
  const { currentRingtone, isRingtoneMuted } = useSettingsState();
  const { speaker, ringtone } = useAudioDevices();

  // Brings the store in line when it holds a source other than the one in use. After the dispatch
  // both are equal, so the next run ends at the first check and the warning is not repeated.
  useEffect(() => {
    if (currentRingtone === ringtone.src) return;
    appLogger.warn(
      `Current ringtone (${currentRingtone}) not found. Setting default ringtone ${ringtone.src}.`,
    );
    dispatch(updateCurrentRingtone(ringtone.src));
  }, [dispatch, currentRingtone, ringtone.src]);

  // Muting leaves the chosen ringtone stored and only disables the select and the test button. A
  // test that is playing stops too, because `RingtoneTestButton` drops its device when it is
  // disabled.
  function setMuted(muted: boolean) {
    dispatch(updateRingtoneMuted(muted));
    amplitudeTrack({ name: 'Ringtone Mute Toggled', properties: { muted } });
  }

  // The select shows `ringtone.src` and not the stored value, so it already matches the trigger's
  // name in the render before the effect has corrected the store.
  return (
    <>
      <Switch
        label={t(k.settings_switch_muteRingtone_label)}
        subline={t(k.settings_switch_muteRingtone_subline)}
        checked={isRingtoneMuted}
        onChange={setMuted}
      />
      <FieldWithTest>
        <Select
          value={ringtone.src}
          onChange={(src) => dispatch(updateCurrentRingtone(src))}
          disabled={isRingtoneMuted}
        >
          <Select.Trigger label={t(k.settings_audio_select_ringtone_label)}>{ringtone.name}</Select.Trigger>
          <Select.List>
            {RINGTONES.map(({ id, name, src }) => (
              <Select.List.Item key={id} value={src}>
                {name}
              </Select.List.Item>
            ))}
          </Select.List>
        </Select>
        <RingtoneTestButton
          outputDevice={speaker}
          ringtone={ringtone.src}
          disabled={isRingtoneMuted}
          label={t(k.global_button_testSelectedRingtone_alt)}
        />
      </FieldWithTest>
    </>
  );
}

/**
 * Four independent switches: each shows one flag of the settings state and dispatches its own
 * update, and turning one on does not touch the others here. The card's title and the second
 * switch share one translation key, so a new text for it changes both.
 */
function VoiceProcessingCard() {
  const dispatch = useAppDispatch();
  const settings = useSettingsState();
  return (
    <SettingsCard title={t(k.settings_checkbox_noiseSuppression_label)}>
      <Switch
        label={t(k.settings_checkbox_aiNoiseSupression_label)}
        subline={t(k.settings_checkbox_aiNoiseSupression_description)}
        checked={settings.isAiNoiseSuppressionEnabled}
        onChange={(isOn) => dispatch(updateAiNoiseSuppression(isOn))}
      />
      <Switch
        label={t(k.settings_checkbox_noiseSuppression_label)}
        subline={t(k.settings_checkbox_noiseSuppression_description)}
        checked={settings.isNoiseSuppressionEnabled}
        onChange={(isOn) => dispatch(updateNoiseSuppression(isOn))}
      />
      <Switch
        label={t(k.settings_checkbox_echoCancellation_label)}
        subline={t(k.settings_checkbox_echoCancellation_description)}
        checked={settings.isEchoCancellationEnabled}
        onChange={(isOn) => dispatch(updateEchoCancellationEnabled(isOn))}
      />
      <Switch
        label={t(k.settings_checkbox_autoGain_label)}
        subline={t(k.settings_checkbox_autoGain_description)}
        checked={settings.isAutoGainControlEnabled}
        onChange={(isOn) => dispatch(updateAutoGainControlEnabled(isOn))}
      />
    </SettingsCard>
  );
}
