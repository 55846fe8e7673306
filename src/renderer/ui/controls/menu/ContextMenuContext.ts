import { createContext } from 'react';

export type ContextMenuState = {
  isOpen: boolean;
  setIsOpen: (isOpen: boolean) => void;
  /** Where the menu was last asked for; nothing before its first use. */
  anchor?: { getBoundingClientRect: () => DOMRect };
  openAt: (x: number, y: number) => void;
};

/** Tells a list that it opens by a right-click; nothing in a menu with a button. */
export const ContextMenuContext = createContext<ContextMenuState | undefined>(undefined);
