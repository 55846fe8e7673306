import { type ReactNode, useEffect, useRef } from 'react';
import { k, t } from '@/i18n';
import { type ConfirmDialogParams, useDialogState } from '@/renderer/store';
import { useConfirmDialog } from '@/renderer/ui';

function useConfirmation(text: ReactNode, actionLabel: string): () => Promise<boolean> {
  const askToConfirm = useConfirmDialog();
  const shown = useDialogState().confirmDialog?.params;
  const asked = useRef<ConfirmDialogParams>(undefined);
  // Another question, such as that of a call's recording, takes the place of this one, which then counts as declined.
  useEffect(() => {
    if (asked.current !== shown) asked.current?.onCancel?.();
  }, [shown]);
  return () =>
    new Promise((resolve) => {
      asked.current = {
        text,
        actionLabel,
        onAction: () => resolve(true),
        onCancel: () => resolve(false),
      };
      askToConfirm(asked.current);
    });
}

/** Asks before calls are handed to AI for the first time; resolves with the answer. */
export const useAiPrivacyConsent = () =>
  useConfirmation(<AiPrivacyConfirmationText />, t(k.settingsLabs_provider_privacy_accept_button));

/** Asks before the last feature takes the transcripts with it; resolves with the answer. */
export const useWithdrawAiConsent = () =>
  useConfirmation(t(k.settings_dialog_disableBoosts_text), t(k.settings_dialog_disableBoosts_button_label));

const AiPrivacyConfirmationText = () => (
  <>
    <p>{t(k.settingsAIFeatures_enableCallTranscriptionDialog_text)}</p>
    <br />
    <p>{t(k.settingsAIFeatures_enableCallTranscriptionDialog_text_channel_information)}</p>
  </>
);
