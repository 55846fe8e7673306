import { useState } from 'react';
import { useFeatureFlags } from '@/renderer/store';
import { useNow } from '../../hooks/useNow';
import styles from './StatusTime.module.css';
import { formatCountdown, formatStatusAge, measureClockGap, type Seconds } from './statusTimes';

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
  if (status === 'ONLINE' || status === 'RINGING') return null;
  if (status === 'FOLLOW_UP') {
    return (
      isTestAccount &&
      statusLastUpdatedAt &&
      statusValidUntil && <FollowUpCountdown startedAt={statusLastUpdatedAt} validUntil={statusValidUntil} />
    );
  }
  return statusLastUpdatedAt && <StatusAge statusLastUpdatedAt={statusLastUpdatedAt} />;
}

function StatusAge({ statusLastUpdatedAt }: { statusLastUpdatedAt: Seconds }) {
  const age = formatStatusAge(statusLastUpdatedAt, useNow(60_000).now);
  return age && <span className={styles.time}>{age}</span>;
}

function FollowUpCountdown({ startedAt, validUntil }: { startedAt: Seconds; validUntil: Seconds }) {
  const [clockGapSeconds] = useState(() => measureClockGap(startedAt, validUntil));
  const serviceTime = new Date(useNow(1000).now.getTime() + clockGapSeconds * 1000);
  return <span className={styles.time}>{formatCountdown(validUntil, serviceTime)}</span>;
}
