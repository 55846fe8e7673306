import { createContext } from 'react';

/** Closes the menu around an entry; nothing outside a menu. */
export const MenuCloseContext = createContext<(() => void) | undefined>(undefined);
