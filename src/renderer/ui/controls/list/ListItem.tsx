/*
 * Draws a list row as an `li` whose face is one native button, with any nested rows in a `ul`
 * after that button. Nested rows stay outside it because a button must not contain other buttons.
 * The row keeps no state: the caller handles the clicks and tells whether the row's menu is open.
 */
import clsx from 'clsx';
import type { FocusEventHandler, KeyboardEventHandler, MouseEventHandler, ReactNode, Ref } from 'react';
import styles from './ListItem.module.css';

type ListItemProps = {
  children: ReactNode;
  onClick?: MouseEventHandler<HTMLButtonElement>;
  onBlur?: FocusEventHandler<HTMLButtonElement>;
  onKeyDown?: KeyboardEventHandler<HTMLButtonElement>;
  className?: string;
  liClassName?: string;
  /** Rows nested under this one. */
  extention?: ReactNode;
  isContextMenuOpened?: boolean;
  handleContextMenu?: MouseEventHandler<HTMLButtonElement>;
  /**
   * Leads to the `li`, not to the button that takes the focus.
   */
  ref?: Ref<HTMLLIElement>;
};

/** A row of a list that is one big button. */
export function ListItem({
  children,
  onClick,
  onBlur,
  onKeyDown,
  className,
  liClassName,
  extention,
  isContextMenuOpened,
  handleContextMenu,
  ref,
}: ListItemProps) {
  return (
    <li ref={ref} className={clsx(styles.row, liClassName)}>
      <button
        type="button"
        className={clsx(styles.content, className)}
        onClick={onClick}
        onBlur={onBlur}
        onKeyDown={onKeyDown}
        onContextMenu={handleContextMenu}
        aria-haspopup="menu"
        aria-expanded={isContextMenuOpened}
      >
        {children}
      </button>
      {extention && <ul className={styles.nested}>{extention}</ul>}
    </li>
  );
}
