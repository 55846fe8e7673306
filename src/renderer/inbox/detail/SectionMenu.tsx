/*
 * Puts the given items into a menu that an icon button opens; all props but `children` go to that
 * button, so `disabled` keeps the trigger from being used.
 */
import type { ReactNode } from 'react';
import { Icons } from '@/renderer/assets/icons';
import { Menu } from '@/renderer/ui';

type SectionMenuProps = { children: ReactNode; id?: string; dataTestId?: string; disabled?: boolean };

/** The three dots at the end of a headline. */
export const SectionMenu = ({ children, ...trigger }: SectionMenuProps) => (
  <Menu>
    <Menu.Trigger {...trigger}>
      <Icons.ContextMenuAlt size={16} />
    </Menu.Trigger>
    <Menu.List>{children}</Menu.List>
  </Menu>
);
