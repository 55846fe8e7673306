import { createBrowserPlatform } from './createBrowserPlatform';
import { createDesktopPlatform } from './createDesktopPlatform';
import { isDesktopApp } from './environment';
import type { Platform } from './platform';

/** The one way from a page to the system around it. */
export const PlatformBridge: Platform = isDesktopApp() ? createDesktopPlatform() : createBrowserPlatform();
