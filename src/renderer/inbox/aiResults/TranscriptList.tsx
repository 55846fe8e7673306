/*
 * Shows a transcript as an ordered list of speech bubbles, each with its text, speaker and time.
 * Every item is assigned to one of two names, and its start time is turned into a position within
 * the call before it is formatted.
 */
import clsx from 'clsx';
import { k, t } from '@/i18n';
import { formatClockMinutesSeconds, formatMinutesSeconds } from '@/renderer/core/formats/timeFormats';
import { SpeakerType, type TranscriptItem } from '@/renderer/data';
import { useAccountFeatureFlags, useCurrentUser } from '@/renderer/store';
import styles from './TranscriptList.module.css';

type TranscriptListProps = {
  /** In milliseconds since the epoch. */
  callStartedAt: number;
  transcriptions: readonly TranscriptItem[];
  onParticipantName: string;
  remoteParticipantName: string;
};

export function TranscriptList({
  callStartedAt,
  transcriptions,
  onParticipantName,
  remoteParticipantName,
}: TranscriptListProps) {
  const locale = useCurrentUser().getLocale();
  // Decides how start times are read. With the flag, 65000 is passed on as 65 seconds; without it,
  // a start 65000 ms after callStartedAt is passed on as that difference, still in milliseconds.
  const { hasZelPbx } = useAccountFeatureFlags();
  // The zel PBX counts from the start of the call, the classic one from the epoch.
  const formatTime = (startTime: number) =>
    hasZelPbx
      ? formatMinutesSeconds(startTime / 1000)
      : formatClockMinutesSeconds(locale, startTime - callStartedAt);

  return (
    <ol className={styles.transcript}>
      {transcriptions.map(({ speaker, startTime, endTime, text }) => {
        // Any speaker other than USER is shown under the remote name.
        const isOwn = speaker === SpeakerType.USER;
        const name = isOwn ? onParticipantName : remoteParticipantName;
        const time = formatTime(startTime);
        // Speaker, start and end together form the key, so two people who begin at the same moment
        // still get different ones. The visible time and name are hidden from screen readers,
        // which get the translated label instead.
        return (
          <li
            key={`${speaker}-${startTime}-${endTime}`}
            id={String(startTime)}
            className={clsx(styles.bubble, isOwn && styles.own)}
          >
            <p className={styles.text}>{text}</p>
            <span
              role="note"
              aria-label={t(k.transcriptionView_bubble_speaker_ariaLabel, name, time)}
              className={styles.speaker}
            >
              <span aria-hidden="true">{`${time} ${name}`}</span>
            </span>
          </li>
        );
      })}
    </ol>
  );
}
