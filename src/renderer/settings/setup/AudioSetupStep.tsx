/*
 * Leads the user through microphone permission to the choice of audio devices, and calls nextStep
 * at the end. Which screen is drawn depends on the live permission, the platform and one
 * remembered decision, showsForm. In a browser, and on desktop systems other than macOS, the
 * permissions screen moves on by its button; on macOS the form replaces it as soon as the
 * permission is granted.
 */
import { useState } from 'react';
import { k, t } from '@/i18n';
import { isMac, PlatformBridge } from '@/renderer/core/platform';
import { useMediaDevices } from '@/renderer/telephony/react';
import { Button, ButtonSize, ButtonType, Form, Spinner } from '@/renderer/ui';
import { AdditionalDeviceFields, MicrophoneField, SpeakerField } from '../audio/DeviceFields';
import { useAudioDevices } from '../audio/useAudioDevices';
import styles from './AudioSetupStep.module.css';
import { MacMicrophonePermissionStep, PermissionsSetupStep } from './PermissionSteps';
import { AudioPicture } from './pictures/SetupPictures';
import { SetupContentLeft, SetupContentRight } from './SetupContent';

type AudioSetupStepProps = { nextStep: () => void };

/** First the permissions, then the devices. */
export function AudioSetupStep({ nextStep }: AudioSetupStepProps) {
  const { micPermission } = useMediaDevices();
  const isDesktop = PlatformBridge.platform() === 'desktop';
  // Decided at the first known answer: the desktop app has nothing to ask of a user who allowed the microphone.
  const [showsForm, setShowsForm] = useState<boolean>();
  // Setting state while rendering is allowed here because the condition holds only once:
  // afterwards showsForm is a boolean. React renders again at once, so a desktop user with a
  // granted microphone doesn't see the permissions screen flash up.
  if (showsForm === undefined && micPermission !== null)
    setShowsForm(isDesktop && micPermission === 'granted');

  function drawScreen() {
    // Null means the permission isn't known yet. Drawing a screen now could show the wrong one for
    // a moment.
    if (micPermission === null) return <Spinner className={styles.waiting} />;
    if (showsForm) return <AudioDeviceSetupForm nextStep={nextStep} />;
    // A browser user who had already granted the microphone starts with showsForm false, sees the
    // permissions, and gets the form on "next". After a refusal the same button calls nextStep and
    // passes over the device form.
    if (!isDesktop || !isMac()) {
      return (
        <PermissionsSetupStep
          onComplete={micPermission === 'granted' ? () => setShowsForm(true) : nextStep}
        />
      );
    }
    // showsForm stays false on this path, so the form depends on the live permission and gives way
    // to the explanation if that is no longer granted.
    return micPermission === 'granted' ? (
      <AudioDeviceSetupForm nextStep={nextStep} />
    ) : (
      <MacMicrophonePermissionStep />
    );
  }

  return (
    <>
      {drawScreen()}
      <SetupContentRight>
        <AudioPicture />
      </SetupContentRight>
    </>
  );
}

/** Every choice is stored at once; the button only moves on. */
function AudioDeviceSetupForm({ nextStep }: AudioSetupStepProps) {
  // The fields for additional devices are left out when the list is empty.
  const { additionals } = useAudioDevices();
  return (
    <SetupContentLeft title={t(k.onboarding_v2_text_audioSettings_headline)}>
      <Form onSubmit={nextStep} className={styles.form}>
        <MicrophoneField placeholder={t(k.global_select_audioInput_placeholder)} />
        <SpeakerField placeholder={t(k.global_select_audioOutput_placeholder)} />
        {additionals.length > 0 && <AdditionalDeviceFields />}
        <Button type="submit" buttonType={ButtonType.PRIMARY} buttonSize={ButtonSize.LARGE}>
          {t(k.global_button_saveSettings_label)}
        </Button>
      </Form>
    </SetupContentLeft>
  );
}
