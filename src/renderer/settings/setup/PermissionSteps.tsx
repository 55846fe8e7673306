/*
 * Provides the two permission screens of the audio setup. The general one lists microphone and
 * notifications as clickable rows and offers to go on once each row shown has an answer; the macOS
 * one explains the microphone permission and has no button to go on, since AudioSetupStep swaps it
 * for the device form when the permission is granted. Both read the microphone's state from
 * useMediaDevices, so a request made here comes back through that hook and redraws the screen.
 */
import type { ReactNode } from 'react';
import { k, t } from '@/i18n';
import { Icons, SolidIcons } from '@/renderer/assets/icons';
import { type PermissionState, PlatformBridge } from '@/renderer/core/platform';
import { useMediaDevices } from '@/renderer/telephony/react';
import { Button, ButtonSize, ButtonType, ExternalTextLink } from '@/renderer/ui';
import { PermissionStatusBadge } from '../PermissionStatusBadge';
import { useNotificationPermission } from '../useNotificationPermission';
import styles from './PermissionSteps.module.css';
import { MicrophonePermissionIllustration } from './pictures/MicrophonePermissionIllustration';
import { SetupContentLeft } from './SetupContent';

/** Leads on once everything is decided, be it denied. A CRM's frame can't ask to notify. */
export function PermissionsSetupStep({ onComplete }: { onComplete: () => void }) {
  const { micPermission, requestMicPermission } = useMediaDevices();
  const [notificationPermission, askForNotificationPermission] = useNotificationPermission();
  // When embedded, the notification row is left out and its state is also ignored for the next
  // button. Both have to go together: with the row hidden but still required, the user could be
  // left with no way on.
  const isEmbedded = PlatformBridge.isEmbeddedInCti();
  return (
    <SetupContentLeft
      title={t(k.setup_audioSettings_permissions_headline)}
      description={t(k.setup_audioSettings_permissions_description)}
    >
      <ul className={styles.permissions}>
        <PermissionItem
          icon={<Icons.InputDevice size={24} />}
          label={t(k.setup_audioSettings_permissions_info_microphone_title)}
          permission={micPermission}
          ask={() => requestMicPermission()}
        />
        {!isEmbedded && (
          <PermissionItem
            icon={<SolidIcons.Call size={24} />}
            label={t(k.setup_audioSettings_permissions_info_notifications_title)}
            permission={notificationPermission}
            ask={askForNotificationPermission}
          />
        )}
      </ul>
      <div className={styles.next}>
        {isDecided(micPermission) && (isEmbedded || isDecided(notificationPermission)) && (
          <Button buttonType={ButtonType.PRIMARY} buttonSize={ButtonSize.LARGE} onClick={onComplete}>
            {t(k.global_button_next_label)}
          </Button>
        )}
      </div>
    </SetupContentLeft>
  );
}

/**
 * Both 'prompt' and null, the state not yet known, count as undecided. A refusal counts as
 * decided, so it doesn't hold the user up.
 */
const isDecided = (permission: PermissionState | null) => permission === 'granted' || permission === 'denied';

type PermissionItemProps = {
  icon: ReactNode;
  label: string;
  /**
   * Null is drawn like 'prompt', with the invitation to allow instead of a badge.
   */
  permission: PermissionState | null;
  /**
   * Runs on every click on the row, even when the permission is already decided, because the
   * button isn't disabled then.
   */
  ask: () => void;
};

/**
 * The whole row is the button, so icon, label and state are all part of the click target.
 */
const PermissionItem = ({ icon, label, permission, ask }: PermissionItemProps) => (
  <li>
    <button type="button" className={styles.permission} onClick={ask}>
      {icon}
      <span className={styles.label}>{label}</span>
      {isDecided(permission) ? (
        <PermissionStatusBadge permission={permission} />
      ) : (
        <span className={styles.allow}>{t(k.setup_audioSettings_permissionStatus_badge_prompt)}</span>
      )}
    </button>
  </li>
);

/** macOS asks only once; after a refusal the user has to go to the system's settings. */
export function MacMicrophonePermissionStep() {
  const { micPermission, requestMicPermission } = useMediaDevices();
  const product = PlatformBridge.productName();
  // Anything but 'prompt' selects the text for a refusal and removes the button. That fits because
  // AudioSetupStep shows this screen only when the permission is known and not granted, which
  // leaves 'denied'.
  const canAsk = micPermission === 'prompt';
  return (
    <SetupContentLeft
      title={t(k.onboarding_v2_text_audioPermissions_headline)}
      description={t(k.onboardingAudio_description_audioSettings, product)}
    >
      <div className={styles.explanation}>
        <MicrophonePermissionIllustration />
        <div>
          <p aria-live="polite">
            {t(
              canAsk
                ? k.onboardingAudio_description_macOSRequestPermissions
                : k.onboardingAudio_descrption_macOSRequestPermissionsDenied,
              product,
            )}
          </p>
          <ExternalTextLink to={t(k.onboardingAudio_link_faq_url)}>
            {t(k.onboardingAudio_link_faq_label, product)}
          </ExternalTextLink>
        </div>
      </div>
      {canAsk && (
        <Button
          buttonType={ButtonType.PRIMARY}
          buttonSize={ButtonSize.LARGE}
          onClick={() => requestMicPermission()}
        >
          {t(k.onboardingAudio_button_requestPermissions_label)}
        </Button>
      )}
    </SetupContentLeft>
  );
}
