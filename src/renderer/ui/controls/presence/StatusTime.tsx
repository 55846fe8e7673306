/*
 * Shows the time that belongs to a status, if the caller asks for it. The status decides between
 * an age and a countdown, and each of these is a component of its own that calls `useServiceNow`.
 * A row that shows no time therefore never runs that hook.
 */
import { useFeatureFlags } from '@/renderer/store';
import { useServiceNow } from '../../hooks/useServiceNow';
import styles from './StatusTime.module.css';
import { formatCountdown, formatStatusAge, type Seconds } from './statusTimes';

export type StatusTimeProps = {
  status: string;
  statusLastUpdatedAt?: Seconds | null;
  statusValidUntil?: Seconds | null;
  showRelativeTime?: boolean;
};

/** How long a status has lasted, or how long a follow-up still lasts. */
export function StatusTime({ showRelativeTime = false, ...times }: StatusTimeProps) {
  return showRelativeTime && <RelativeTime {...times} />;
}

function RelativeTime({ status, statusLastUpdatedAt, statusValidUntil }: StatusTimeProps) {
  const { isTestAccount } = useFeatureFlags();
  // These two show no time even when a timestamp is present.
  if (status === 'ONLINE' || status === 'RINGING') return null;
  if (status === 'FOLLOW_UP') {
    // A follow-up is measured towards its end, not from its start, and without an end it shows
    // nothing.
    return isTestAccount && statusValidUntil && <FollowUpCountdown statusValidUntil={statusValidUntil} />;
  }
  return statusLastUpdatedAt && <StatusAge statusLastUpdatedAt={statusLastUpdatedAt} />;
}

function StatusAge({ statusLastUpdatedAt }: { statusLastUpdatedAt: Seconds }) {
  // The age is undefined for a status of two hours or more that began on an earlier day; then no
  // span is drawn.
  const age = formatStatusAge(statusLastUpdatedAt, useServiceNow(60_000));
  return age && <span className={styles.time}>{age}</span>;
}

const FollowUpCountdown = ({ statusValidUntil }: { statusValidUntil: Seconds }) => (
  <span className={styles.time}>{formatCountdown(statusValidUntil, useServiceNow(1000))}</span>
);
