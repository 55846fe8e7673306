/*
 * Works out where the app runs: desktop shell, browser tab or CRM frame, and on which system,
 * browser and app version. The shell is known by a marker in the user agent, and that check comes
 * before the test for a frame. System and app version are asked of `desktopBridge` first, with the
 * user agent and the build settings as fallbacks.
 */
import { SHELL_MARKER } from '@/bridge';
import { getBuildSettings } from '@/renderer/data';

export type OperatingSystem = 'win32' | 'darwin' | 'linux' | 'unknown';
export type BrowserInfo = { browser: 'Firefox' | 'Edge' | 'Chrome' | 'Safari' | 'Unknown'; version: string };

const userAgent = () => globalThis.navigator?.userAgent ?? '';

export const isDesktopApp = () => userAgent().includes(SHELL_MARKER);

/** True only inside the frame that the configured CRM proxy serves. */
export function isEmbeddedInCti(): boolean {
  if (isDesktopApp() || typeof window === 'undefined' || window.parent === window) return false;
  // `ancestorOrigins` lists the nearest parent first. A browser without it falls back to the
  // referrer, cut down to its origin.
  const embedder = window.location.ancestorOrigins?.[0] ?? originOf(document.referrer);
  // With no CRM configured the right side is `''`, while an unknown embedder is `undefined`, so
  // the two don't match.
  return embedder === getCrmProxyOrigin();
}

/** Empty, and so nobody's, where no CRM may show the app. */
export const getCrmProxyOrigin = () => originOf(getBuildSettings().VITE_CRM_PROXY_ORIGIN) ?? '';

const originOf = (address: string) => (URL.canParse(address) ? new URL(address).origin : undefined);

export function getTrackingClient(): 'desktop' | 'web' | 'iframe' {
  if (isDesktopApp()) return 'desktop';
  return isEmbeddedInCti() ? 'iframe' : 'web';
}

export function getOperatingSystem(): OperatingSystem {
  const shellPlatform = globalThis.desktopBridge?.platform;
  if (shellPlatform) return shellPlatform;
  const agent = userAgent();
  if (/Windows/.test(agent)) return 'win32';
  if (/Mac OS X|Macintosh/.test(agent)) return 'darwin';
  return /Linux|X11|CrOS/.test(agent) ? 'linux' : 'unknown';
}

export const isMac = () => getOperatingSystem() === 'darwin';
export const isWindows = () => getOperatingSystem() === 'win32';

export function readBrowser(agent = userAgent()): BrowserInfo {
  // The order matters: Edge's agent also contains `Chrome/`, and Chrome's also contains `Safari/`,
  // so the more specific marker has to be tried first.
  for (const [browser, marker] of [
    ['Firefox', 'Firefox/'],
    ['Edge', 'Edg/'],
    ['Chrome', 'Chrome/'],
  ] as const) {
    const version = agent.split(marker)[1]?.split(' ')[0];
    if (version !== undefined) return { browser, version };
  }
  if (!agent.includes('Safari/')) return { browser: 'Unknown', version: '' };
  return { browser: 'Safari', version: agent.match(/Version\/([\d.]+)/)?.[1] ?? '' };
}

let appVersion: string | undefined;

/** Every request names it, and the shell holds the page up for each answer. */
export function getAppVersion(): string {
  appVersion ??= globalThis.desktopBridge?.getAppVersion?.() ?? getBuildSettings().VITE_APP_VERSION;
  return appVersion;
}
