/*
 * Holds the place of a loading contact, sharing the row style to keep the layout steady.
 */
import { avatarPixelSizes, ContactLoadingSkeleton } from '@/renderer/ui';
import styles from './contactRow.module.css';

export const ContactRowSkeleton = ({ avatarSize = 'xsmall' }: { avatarSize?: 'small' | 'xsmall' }) => (
  <div className={styles.row}>
    <ContactLoadingSkeleton avatarSize={avatarPixelSizes[avatarSize]} />
  </div>
);
