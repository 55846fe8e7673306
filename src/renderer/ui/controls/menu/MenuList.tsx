/*
 * Places a menu's entries in a popup, drawn through a portal into the root that PortalRootContext
 * gives. A list inside a ContextMenu brings its own controlled root and stands at the pointer;
 * otherwise it joins the root around it and stands at that root's trigger. While open, it keeps
 * clicks and plain keys from the elements around the menu, and it closes when a dialog opens.
 */
import { Menu as MenuPrimitive } from '@base-ui/react/menu';
import clsx from 'clsx';
import { type KeyboardEvent, type ReactNode, type SyntheticEvent, useContext, useState } from 'react';
import { useDialogOpening } from '../../dialogs/useDialogOpening';
import { PortalRootContext } from '../theme/getPortalRoot';
import { useTheme } from '../theme/ThemeContext';
import { ContextMenuContext } from './ContextMenuContext';
import { MenuCloseContext } from './MenuCloseContext';
import { MenuItem, MenuLinkItem } from './MenuItem';
import styles from './MenuList.module.css';
import { MenuRadioGroup } from './MenuRadioGroup';

type MenuListProps = {
  children: ReactNode;
  side?: 'top' | 'right' | 'bottom' | 'left';
  sideOffset?: number;
  align?: 'start' | 'center' | 'end';
  className?: string;
};

export function MenuList(props: MenuListProps) {
  const contextMenu = useContext(ContextMenuContext);
  const list = (
    <MenuPrimitive.Portal container={useContext(PortalRootContext)}>
      <OpenMenuList {...props} />
    </MenuPrimitive.Portal>
  );
  if (!contextMenu) return list;
  const { isOpen, setIsOpen, anchor } = contextMenu;
  // Before the first right-click there is no anchor, so the rows of a long list mount no menu
  // roots. The anchor outlives closing, so from then on the root stays.
  return (
    anchor && (
      <MenuPrimitive.Root open={isOpen} onOpenChange={setIsOpen} modal={false}>
        {list}
      </MenuPrimitive.Root>
    )
  );
}

/** React bubbles events through the portal, into the row that owns the menu. */
const stopBubbling = (event: SyntheticEvent) => event.stopPropagation();
const ownEvents = {
  onClick: stopBubbling,
  onDoubleClick: stopBubbling,
  onMouseDown: stopBubbling,
  onPointerDown: stopBubbling,
  // Also keeps the browser's own menu from opening on top of this one.
  onContextMenu(event: SyntheticEvent) {
    event.preventDefault();
    event.stopPropagation();
  },
  onKeyDown(event: KeyboardEvent) {
    // Enter or an arrow key ends here, while Ctrl+C goes on to the handlers further up.
    const isAppShortcut = event.ctrlKey || event.metaKey || event.altKey;
    if (!isAppShortcut) event.stopPropagation();
  },
};

/**
 * A component of its own, so that its hooks run only while the portal is mounted; a closed menu
 * does not listen for dialogs.
 */
function OpenMenuList({
  children,
  side = 'bottom',
  sideOffset = 4,
  align = 'end',
  className,
}: MenuListProps) {
  const theme = useTheme();
  const root = useContext(PortalRootContext);
  const [boundary] = useState(() => root.current ?? undefined);
  // Set for a context menu only. The popup then leaves the focus alone on closing, as ContextMenu
  // returns it itself.
  const anchor = useContext(ContextMenuContext)?.anchor;
  const close = useContext(MenuCloseContext);
  useDialogOpening(() => close?.());
  return (
    <MenuPrimitive.Positioner
      className={styles.positioner}
      anchor={anchor}
      side={side}
      sideOffset={sideOffset}
      align={align}
      collisionPadding={8}
      collisionBoundary={boundary}
      {...ownEvents}
    >
      <MenuPrimitive.Popup className={clsx(styles.popup, className)} data-theme={theme} finalFocus={!anchor}>
        {children}
      </MenuPrimitive.Popup>
    </MenuPrimitive.Positioner>
  );
}

export const MenuDivider = () => <MenuPrimitive.Separator className={styles.divider} />;

MenuList.Item = MenuItem;
MenuList.LinkItem = MenuLinkItem;
MenuList.Divider = MenuDivider;
MenuList.RadioGroup = MenuRadioGroup;
