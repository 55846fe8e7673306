/*
 * Draws an entry that opens a further list to its right. In a menu with a button, the inner
 * MenuList finds no context menu and so joins the submenu root that is set up here.
 */
import { Menu as MenuPrimitive } from '@base-ui/react/menu';
import type { ReactNode } from 'react';
import { Icons } from '@/renderer/assets/icons';
import styles from './MenuItem.module.css';
import { MenuList } from './MenuList';

type SubmenuProps = { label: string; children: ReactNode };

export const Submenu = ({ label, children }: SubmenuProps) => (
  <MenuPrimitive.SubmenuRoot>
    <MenuPrimitive.SubmenuTrigger className={styles.item}>
      <span className={styles.radioLabel}>{label}</span>
      <Icons.NavigateNext />
    </MenuPrimitive.SubmenuTrigger>
    <MenuList side="right" align="start">
      {children}
    </MenuList>
  </MenuPrimitive.SubmenuRoot>
);
