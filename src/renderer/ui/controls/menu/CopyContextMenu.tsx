/*
 * Wraps any content in an area whose right-click opens a menu with a copy entry first and the
 * caller's entries after it. The copy entry runs the given callback at once and confirms it by a
 * blink before the menu closes.
 */
import clsx from 'clsx';
import type { ReactNode } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { ContextMenu } from './ContextMenu';
import styles from './CopyContextMenu.module.css';
import { MenuItem } from './MenuItem';
import { MenuList } from './MenuList';

type CopyContextMenuProps = {
  children: ReactNode;
  copyOnClick: () => void;
  /**
   * Must be menu entries, since they are drawn inside the same MenuList.
   */
  additionalItems?: ReactNode;
  className?: string;
};

export function CopyContextMenu({ children, copyOnClick, additionalItems, className }: CopyContextMenuProps) {
  return (
    <ContextMenu>
      <ContextMenu.Trigger className={clsx(styles.trigger, className)}>{children}</ContextMenu.Trigger>
      <MenuList align="start">
        <MenuItem value="copy" animate onClick={copyOnClick}>
          <Icons.Copy />
          {t(k.global_button_copy_label)}
        </MenuItem>
        {additionalItems}
      </MenuList>
    </ContextMenu>
  );
}
