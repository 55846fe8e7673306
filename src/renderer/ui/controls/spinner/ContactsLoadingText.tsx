import { useState } from 'react';
import { useTimeout } from '../../hooks/useTimeout';
import styles from './ContactsLoadingText.module.css';
import { Spinner } from './Spinner';

const COLLAPSE_AFTER_MS = 4000;

/** Says in a corner that something is loading; after a while only the spinner stays, until it is hovered. */
export function ContactsLoadingText({ content }: { content: string }) {
  const [isCollapsed, setIsCollapsed] = useState(false);
  useTimeout(() => setIsCollapsed(true), COLLAPSE_AFTER_MS);

  return (
    <div className={styles.box} role="status" data-collapsed={isCollapsed || undefined}>
      <Spinner />
      <span className={styles.text}>
        <span>{content}</span>
      </span>
    </div>
  );
}
