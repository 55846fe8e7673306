/*
 * Renders a placeholder from optional parts in a fixed order: image, spinner, title, text and
 * button. A part that isn't given leaves no element behind, and the box around title and text goes
 * when both are missing.
 */
import clsx from 'clsx';
import type { ReactNode } from 'react';
import { Button } from '../controls/button/Button';
import { ButtonType } from '../controls/button/buttonTypes';
import { Spinner } from '../controls/spinner/Spinner';
import styles from './EmptyState.module.css';

type EmptyStateProps = {
  title?: string;
  text?: ReactNode;
  image?: ReactNode;
  /**
   * Label and handler come together, so there is no button that lacks one of them.
   */
  action?: { text: string; onClick: () => void };
  /**
   * Added to the component's own classes, not put in their place.
   */
  classNames?: { container?: string; content?: string };
  /**
   * Adds the spinner to the other parts and hides none of them.
   */
  loading?: boolean;
  hasBackground?: boolean;
};

export function EmptyState({
  title,
  text,
  image,
  action,
  classNames,
  loading = false,
  hasBackground = true,
}: EmptyStateProps) {
  return (
    <div className={clsx(styles.container, hasBackground && styles.background, classNames?.container)}>
      <div className={clsx(styles.content, classNames?.content)}>
        {image}
        {loading && <Spinner />}
        {(title || text) && (
          <div>
            {title && <h2 className={styles.title}>{title}</h2>}
            {text && <div className={styles.text}>{text}</div>}
          </div>
        )}
        {action && (
          <Button buttonType={ButtonType.PRIMARY} onClick={action.onClick}>
            {action.text}
          </Button>
        )}
      </div>
    </div>
  );
}
