/*
 * Shows the number of missed calls up to a cap; zero, null and undefined show nothing.
 */
import styles from './MissedCallsBadge.module.css';

/**
 * The cap itself is still shown as a number: 99 gives 99, 100 gives 99+.
 */
const MAX_COUNT = 99;

export function MissedCallsBadge({ missedCalls }: { missedCalls?: number | null }) {
  if (!missedCalls) return null;
  return (
    <span className={styles.badge} data-inbox-badge="true">
      {missedCalls > MAX_COUNT ? `${MAX_COUNT}+` : missedCalls}
    </span>
  );
}
