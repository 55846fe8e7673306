import { k, t } from '@/i18n';
import { showDialog } from './slices/dialogSlice';

/** Asks before something takes the place of text that only the user can save. */
export const askToDiscard = (onAction: () => unknown) =>
  showDialog({
    type: 'confirm',
    params: {
      text: t(k.settingsLabs_settings_webhook_settings_discard_dialog_text),
      actionLabel: t(k.settingsLabs_settings_webhook_settings_discard_dialog_button_text),
      critical: true,
      onAction,
    },
  });
