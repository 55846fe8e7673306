import type { ReactNode } from 'react';
import styles from './InfoListItem.module.css';

type InfoListItemProps = { title: ReactNode; content: ReactNode; onClick?: () => void };

/** A label above its value; with `onClick` the whole row is a button. */
export function InfoListItem({ title, content, onClick }: InfoListItemProps) {
  const lines = (
    <>
      <span className={styles.title}>{title}</span>
      <span className={styles.content}>{content}</span>
    </>
  );
  return onClick ? (
    <button type="button" className={styles.row} onClick={onClick}>
      {lines}
    </button>
  ) : (
    <li className={styles.row}>{lines}</li>
  );
}
