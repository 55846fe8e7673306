/*
 * Draws placeholders in the shape of an inbox row: one for a row whose contact is still loading,
 * four of them for a list that is. They take no props and hold no state.
 */
import { Skeleton } from '@/renderer/ui';
import styles from './InboxSkeletonRow.module.css';

export const InboxSkeletonRow = () => (
  <div className={styles.row}>
    <Skeleton type="avatar" height={32} />
    <div className={styles.lines}>
      <Skeleton type="text" width={100} height={12} />
      <Skeleton type="text" width={80} height={12} />
    </div>
    <div className={styles.when}>
      <Skeleton type="text" width={40} height={12} />
      <Skeleton type="text" width={30} height={12} />
    </div>
  </div>
);

export const InboxSkeletonList = () => (
  <div className={styles.list}>
    <InboxSkeletonRow />
    <InboxSkeletonRow />
    <InboxSkeletonRow />
    <InboxSkeletonRow />
  </div>
);
