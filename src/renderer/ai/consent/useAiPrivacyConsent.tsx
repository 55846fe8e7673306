import { k, t } from '@/i18n';
import { showDialog, useAppDispatch } from '@/renderer/store';

/** Asks before calls are handed to AI for the first time; resolves with the answer. */
export function useAiPrivacyConsent(): () => Promise<boolean> {
  const dispatch = useAppDispatch();
  return () =>
    new Promise((resolve) => {
      const params = {
        text: <AiPrivacyConfirmationText />,
        actionLabel: t(k.settingsLabs_provider_privacy_accept_button),
        onAction: () => resolve(true),
        onCancel: () => resolve(false),
      };
      dispatch(showDialog({ type: 'confirm', params }));
    });
}

const AiPrivacyConfirmationText = () => (
  <>
    <p>{t(k.settingsAIFeatures_enableCallTranscriptionDialog_text)}</p>
    <br />
    <p>{t(k.settingsAIFeatures_enableCallTranscriptionDialog_text_channel_information)}</p>
  </>
);
