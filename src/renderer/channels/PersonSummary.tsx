import type { ReactNode } from 'react';
import { StatusNotePopover } from '@/renderer/ui';
import styles from './PersonSummary.module.css';

type PersonSummaryProps = {
  avatar: ReactNode;
  name: string;
  statusNote: string | null | undefined;
  /** The presence in words. */
  children: ReactNode;
};

/** A colleague inside a button, where the kit's profile block with its own menu can't stand. */
export function PersonSummary({ avatar, name, statusNote, children }: PersonSummaryProps) {
  return (
    <span className={styles.person}>
      {avatar}
      <span className={styles.text}>
        <span className={styles.name}>
          <span>{name}</span>
          <StatusNotePopover statusNote={statusNote} />
        </span>
        {children}
      </span>
    </span>
  );
}
