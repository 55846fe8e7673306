import { createContext, type RefObject } from 'react';

/** Where floating layers are mounted: the open settings dialog or omnibar, else nothing, which means the body. */
const getPortalRoot = (): HTMLElement | undefined =>
  document.getElementById('settings-dialog') ??
  document.querySelector<HTMLElement>('[data-omnibar="true"]') ??
  undefined;

/** Looked up when a layer opens, as a trigger that was mounted below a dialog outlives it. */
export const portalRoot: RefObject<HTMLElement | null> = {
  get current() {
    return getPortalRoot() ?? null;
  },
};

/** Where the floating layers of a part of the page are mounted. */
export const PortalRootContext = createContext(portalRoot);
