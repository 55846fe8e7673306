/*
 * Stands in for a contact while it loads: a round avatar beside two bars, the first at full width
 * and the second 190 pixels wide.
 */
import styles from './ContactLoadingSkeleton.module.css';
import { Skeleton } from './Skeleton';

export function ContactLoadingSkeleton({ avatarSize = 32 }: { avatarSize?: number }) {
  return (
    <div className={styles.row}>
      <Skeleton type="avatar" height={avatarSize} />
      <div className={styles.name}>
        <Skeleton type="block" height={12} />
        <Skeleton type="block" height={12} width={190} />
      </div>
    </div>
  );
}
