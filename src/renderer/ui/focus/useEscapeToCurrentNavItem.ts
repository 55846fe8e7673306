import type { RefObject } from 'react';
import { useEscapeFocusRestore } from './useEscapeFocusRestore';

const getCurrentNavItem = () => document.querySelector<HTMLElement>('[aria-current="page"]');

/** A keydown handler for a content area: Escape leads back to the current item of the sidebar. */
export const useEscapeToCurrentNavItem = (fallbackRef: RefObject<HTMLElement | null>) =>
  useEscapeFocusRestore({ getTrigger: getCurrentNavItem, fallbackRef });
