import { type ReactNode, useContext, useState } from 'react';
import { returnFocus } from '../../focus/focusMemory';
import { ContextMenuContext, type ContextMenuState } from './ContextMenuContext';
import { MenuCloseContext } from './MenuCloseContext';

type ContextMenuProps = { children: ReactNode; onOpenChange?: (isOpen: boolean) => void };

/**
 * A menu that a right-click inside its trigger area opens at the pointer. Long lists have one in each row,
 * so all but the area is mounted on its first use.
 */
export function ContextMenu({ children, onOpenChange }: ContextMenuProps) {
  const [isOpen, setIsOpen] = useState(false);
  const [anchor, setAnchor] = useState<ContextMenuState['anchor']>();

  function changeOpen(open: boolean) {
    // There is no button to return to. What an entry has focused meanwhile keeps the focus.
    if (!open) returnFocus(document.activeElement?.closest('[role="menu"]'));
    setIsOpen(open);
    onOpenChange?.(open);
  }
  function openAt(x: number, y: number) {
    setAnchor({ getBoundingClientRect: () => new DOMRect(x, y) });
    changeOpen(true);
  }
  return (
    <ContextMenuContext value={{ isOpen, setIsOpen: changeOpen, anchor, openAt }}>
      <MenuCloseContext value={() => changeOpen(false)}>{children}</MenuCloseContext>
    </ContextMenuContext>
  );
}

function ContextMenuTrigger({ children, className }: { children: ReactNode; className?: string }) {
  const menu = useContext(ContextMenuContext);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the keyboard's menu key arrives as the same event.
    <div
      className={className}
      data-context-menu-trigger=""
      onContextMenu={(event) => {
        event.preventDefault();
        event.stopPropagation();
        menu?.openAt(event.clientX, event.clientY);
      }}
    >
      {/* Menus inside the area are their own. */}
      <ContextMenuContext value={undefined}>{children}</ContextMenuContext>
    </div>
  );
}

ContextMenu.Trigger = ContextMenuTrigger;
