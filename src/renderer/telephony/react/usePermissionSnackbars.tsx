import { type ReactNode, useEffect, useEffectEvent, useState } from 'react';
import { k, type TranslationEntry, t, translateWithNodes } from '@/i18n';
import { type PermissionState, PlatformBridge } from '@/renderer/core/platform';
import { whenIdle } from '@/renderer/core/waiting';
import {
  Button,
  ButtonSize,
  ExternalTextLink,
  LinkStyle,
  NotificationTone,
  useSnackbar,
} from '@/renderer/ui';
import { type MicPermission, useMediaDevices } from './MediaDevicesContext';

const CHECK_LIMIT_MS = 2000;

interface PermissionNotice {
  state: PermissionState | null;
  message: ReactNode;
  helpUrl: TranslationEntry;
  request: () => Promise<unknown>;
  /** Stays until it is answered, although it lies on the page's buttons. */
  isEssential?: boolean;
}

/**
 * Tells of a missing microphone or notification permission and offers to ask for it. Each change of
 * `microphoneReminders` shows the microphone's notice again.
 */
export function usePermissionSnackbars(micPermission: MicPermission, microphoneReminders: number): void {
  const { requestMicPermission } = useMediaDevices();
  const [notificationPermission, setNotificationPermission] = useState<PermissionState | null>(null);
  // Asking stops the page for a moment, and the notice can wait until the first view is drawn.
  useEffect(
    () =>
      whenIdle(() => PlatformBridge.checkNotificationPermission(setNotificationPermission), CHECK_LIMIT_MS),
    [],
  );

  usePermissionSnackbar({
    state: PlatformBridge.isEmbeddedInCti() ? null : notificationPermission,
    message: t(k.global_appBanner_permissions_notificationDenied_label),
    helpUrl: k.global_faq_notificationDenied_url,
    request: () => PlatformBridge.requestNotificationPermission().then(setNotificationPermission),
  });
  usePermissionSnackbar(
    {
      // Shown last, it lies in front: without the microphone there is no call at all.
      state: notificationPermission && micPermission,
      message: describeMissingMicrophone(micPermission),
      helpUrl: k.global_faq_microphoneDenied_url,
      request: () => requestMicPermission(),
      isEssential: true,
    },
    microphoneReminders,
  );
}

function usePermissionSnackbar(
  { state, message, helpUrl, request, isEssential }: PermissionNotice,
  reminders = 0,
): void {
  const { showSnackbar, closeSnackbar } = useSnackbar();
  const show = useEffectEvent(() => {
    const isDenied = state === 'denied';
    const id = showSnackbar(message, isDenied ? NotificationTone.CRITICAL : NotificationTone.WARNING, {
      duration: isEssential && !isDenied ? Number.POSITIVE_INFINITY : undefined,
      renderActions: () => (
        <Button
          buttonSize={ButtonSize.SMALL}
          onClick={() => {
            closeSnackbar(id);
            if (isDenied) PlatformBridge.openInBrowser(t(helpUrl));
            else void request();
          }}
        >
          {t(
            isDenied
              ? k.settingsPreferences_enableNotifications_helpcenter_button_label
              : k.global_appBanner_button_permissionPrompt_label,
          )}
        </Button>
      ),
    });
    return () => closeSnackbar(id);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: each reminder shows the notice again
  useEffect(() => {
    if (state === 'prompt' || state === 'denied') return show();
  }, [state, reminders]);
}

/** Safari forgets the permission with each page load unless it is told otherwise. */
function describeMissingMicrophone(state: PermissionState | null): ReactNode {
  if (state !== 'prompt' || PlatformBridge.browser()?.browser !== 'Safari') {
    return t(k.global_appBanner_permissions_audioDenied_label);
  }
  return translateWithNodes(
    k.global_appBanner_permissions_audioDenied_label_safari,
    <ExternalTextLink key="help" to={t(k.global_faq_microphoneDenied_url)} linkStyle={LinkStyle.INLINE}>
      {t(k.global_faq_link_text)}
    </ExternalTextLink>,
  );
}
