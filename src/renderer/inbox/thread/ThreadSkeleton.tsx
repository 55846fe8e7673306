/*
 * Draws placeholders in the shape of a thread's header. It uses the style sheets of the pane and
 * of the real header, so a change to their classes alters this layout too.
 */
import clsx from 'clsx';
import { Skeleton } from '@/renderer/ui';
import pane from '../pane.module.css';
import styles from './header/ThreadHeader.module.css';

export const ThreadSkeleton = () => (
  <div className={clsx(pane.header, styles.header)}>
    <span className={styles.narrowOnly}>
      <Skeleton type="text" width={16} height={24} />
    </span>
    <Skeleton type="avatar" height={32} />
    <Skeleton type="text" width={120} height={14} />
    <Skeleton type="text" width={80} height={12} />
    <div className={styles.actions}>
      <Skeleton type="block" width={80} height={28} />
      <Skeleton type="block" width={28} height={28} />
    </div>
  </div>
);
