/*
 * Supplies the label and the icon of the recording button, both derived from the same recording
 * view so that they agree. Saving takes precedence over the recording state in each of them.
 */
import clsx from 'clsx';
import { k, t } from '@/i18n';
import { SolidIcons } from '@/renderer/assets/icons';
import { formatMinutesSeconds } from '@/renderer/core/formats/timeFormats';
import { RecordingState } from '@/renderer/telephony/vocabulary';
import { useNow } from '@/renderer/ui';
import styles from './RecordingButton.module.css';
import type { RecordingView } from './useCallRecordingToggle';

export function RecordingButtonLabel({ state, startedAt, isHovered, isSaving }: RecordingView) {
  if (isSaving) return t(k.call_button_savingRecording_label);
  if (state === RecordingState.StoppedRecording) return t(k.call_button_continueRecording_label);
  if (state === RecordingState.NoRecording) return t(k.call_button_recordCall_label);
  const stop = t(k.call_button_stopRecordCall_label);
  // Without hover the running time is shown, so the stop label is kept for screen readers, which
  // would otherwise hear just a time.
  if (isHovered) return stop;
  return (
    <>
      <span className="sr-only">{stop}</span>
      <ElapsedTime since={startedAt ?? Date.now()} />
    </>
  );
}

/**
 * A start slightly ahead of the clock counts as 0, and parts of a second are dropped: 61,900 ms
 * become 61 seconds.
 */
const ElapsedTime = ({ since }: { since: number }) =>
  formatMinutesSeconds(Math.floor(Math.max(0, useNow(250).now.getTime() - since) / 1000));

export function RecordingButtonIcon({ state, isSaving, size }: RecordingView & { size: number }) {
  const isRecording = state === RecordingState.Recording && !isSaving;
  const Icon = isRecording ? SolidIcons.Stop : SolidIcons.StartRecord;
  const isUsed = isSaving || state !== RecordingState.NoRecording;
  return <Icon size={size} className={clsx(isUsed && styles.used, isSaving && styles.saving)} />;
}
