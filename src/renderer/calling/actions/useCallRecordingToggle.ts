import { useRef, useState } from 'react';
import { k, t } from '@/i18n';
import { appLogger } from '@/renderer/core/logging';
import { updateUser } from '@/renderer/store';
import type { CallView } from '@/renderer/telephony/react';
import { RecordingState } from '@/renderer/telephony/vocabulary';
import { useTimeout } from '@/renderer/ui';
import { useStartTime } from '../useStartTime';
import { useCallQuestion } from './useCallQuestion';

/** What the recording button shows. */
export interface RecordingView {
  state: RecordingState;
  /** When the recording was started or continued; null while none runs. */
  startedAt: number | null;
  /** Whether pointer or focus is on the button. */
  isHovered: boolean;
  isSaving: boolean;
}

const RECORDING_SAVING_MS = 2000;

/** Starts and stops the recording. Before it starts, the user confirms that the other party knows. */
export function useCallRecordingToggle(
  call: CallView,
  hasZelPbx: boolean,
  user: { id: string; skipRecordingConsent?: boolean },
  onError: (error: unknown) => void,
) {
  const { recordingState, startRecording, stopRecording } = call.actions;
  const ask = useCallQuestion(call);
  const isRequestRunning = useRef(false);
  const [isHovered, setRecordingHover] = useState(false);
  const [isSaving, setIsSaving] = useState(false);
  useTimeout(() => setIsSaving(false), isSaving ? RECORDING_SAVING_MS : null);
  const isRecording = recordingState === RecordingState.Recording;
  const startedAt = useStartTime(isRecording);

  /** Button, menu and shortcut may ask at the same time; only the first one counts. */
  const request = async (run: () => Promise<void>) => {
    if (isRequestRunning.current) return;
    isRequestRunning.current = true;
    try {
      await run();
    } catch (error) {
      onError(error);
    } finally {
      isRequestRunning.current = false;
    }
  };
  const start = () => request(() => startRecording(user.id, hasZelPbx));

  const startWithConsent = (skipNextTime: boolean) => {
    if (skipNextTime) {
      updateUser(user.id, { skipRecordingConsent: true }).catch((error) =>
        appLogger.error('Could not update user', error),
      );
    }
    void start();
  };

  const toggleRecording = () => {
    if (isSaving || isRequestRunning.current) return;
    if (isRecording) {
      setIsSaving(true);
      void request(() => stopRecording(hasZelPbx));
    } else if (user.skipRecordingConsent) {
      void start();
    } else {
      ask({
        title: t(k.confirm_dialog_call_recording_consent_headline),
        text: t(k.call_text_recordingConsent),
        checkboxLabel: t(k.confirm_dialog_call_recording_consent_checkbox),
        actionLabel: t(k.call_button_startRecording_label),
        onAction: startWithConsent,
      });
    }
  };

  const recording: RecordingView = { state: recordingState, startedAt, isHovered, isSaving };
  return { recording, setRecordingHover, toggleRecording };
}
