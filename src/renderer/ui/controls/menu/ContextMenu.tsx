import { ContextMenu as ContextMenuPrimitive } from '@base-ui/react/context-menu';
import { type ReactNode, useCallback, useRef } from 'react';
import { MenuCloseContext } from './MenuCloseContext';

export type ContextMenuProps = { children: ReactNode; onOpenChange?: (isOpen: boolean) => void };

/** A menu that a right-click inside its trigger area opens at the pointer. */
export function ContextMenu({ children, onOpenChange }: ContextMenuProps) {
  const actions = useRef<ContextMenuPrimitive.Root.Actions>(null);
  const close = useCallback(() => actions.current?.close(), []);
  return (
    <ContextMenuPrimitive.Root actionsRef={actions} onOpenChange={(isOpen) => onOpenChange?.(isOpen)}>
      <MenuCloseContext value={close}>{children}</MenuCloseContext>
    </ContextMenuPrimitive.Root>
  );
}

function ContextMenuTrigger({ children, className }: { children: ReactNode; className?: string }) {
  return (
    <ContextMenuPrimitive.Trigger className={className} data-context-menu-trigger="">
      {children}
    </ContextMenuPrimitive.Trigger>
  );
}

ContextMenu.Trigger = ContextMenuTrigger;
