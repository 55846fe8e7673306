/*
 * Joins a menu's button and its list under one Base UI root, which holds the open state itself.
 * Entries in the list can close the menu through MenuCloseContext, and the caller hears of changes
 * through `onOpenChange`.
 */
import { Menu as MenuPrimitive } from '@base-ui/react/menu';
import clsx from 'clsx';
import { type FocusEventHandler, type MouseEventHandler, type ReactNode, useCallback, useRef } from 'react';
import { k, t } from '@/i18n';
import { MenuCloseContext } from './MenuCloseContext';
import { MenuList } from './MenuList';
import styles from './MenuTrigger.module.css';

type MenuProps = { children: ReactNode; onOpenChange?: (isOpen: boolean) => void };

export function Menu({ children, onOpenChange }: MenuProps) {
  const actions = useRef<MenuPrimitive.Root.Actions>(null);
  // Keeps one identity across renders, so that a redraw of the menu alone does not redraw the
  // readers of the context.
  const close = useCallback(() => actions.current?.close(), []);
  return (
    <MenuPrimitive.Root actionsRef={actions} onOpenChange={(isOpen) => onOpenChange?.(isOpen)} modal={false}>
      <MenuCloseContext value={close}>{children}</MenuCloseContext>
    </MenuPrimitive.Root>
  );
}

type MenuTriggerProps = {
  children: ReactNode;
  ariaLabel?: string;
  disabled?: boolean;
  className?: string;
  id?: string;
  dataTestId?: string;
  openOnHover?: boolean;
  onClick?: MouseEventHandler<HTMLButtonElement>;
  onFocus?: FocusEventHandler<HTMLButtonElement>;
};

/**
 * The label names the button in place of its children, so a trigger that shows only "…" is still
 * announced.
 */
function MenuTrigger({
  ariaLabel = t(k.global_inbox_contextMenu_ariaLabel),
  className,
  dataTestId,
  ...props
}: MenuTriggerProps) {
  return (
    <MenuPrimitive.Trigger
      {...props}
      aria-label={ariaLabel}
      data-menu-trigger={dataTestId}
      className={clsx(styles.trigger, className)}
    />
  );
}

Menu.Trigger = MenuTrigger;
Menu.List = MenuList;
