/*
 * Logs a non-test account out of the web app when the page's host differs from the configured
 * workspace host.
 */
import { getWorkspaceBaseUrl, isLocalDevHost } from '@/renderer/data';
import { appLogger } from '../logging';
import { isDesktopApp } from '../platform/environment';
import { localLogout } from './localLogout';
import { setAsksForPassword } from './signIn';

/** Test environments are for test accounts only; the desktop app chooses its environment itself. */
export function guardTestEnvironment(isTestAccount: boolean): void {
  if (isLocalDevHost() || isTestAccount || isDesktopApp()) return;
  // `host` includes the port, so the same name on another port counts as different.
  const { host } = new URL(getWorkspaceBaseUrl());
  if (location.host === host) return;
  appLogger.info(
    'Logging out because non-test account is trying to access staging/local environment…',
    `VITE_WORKSPACE_BASE_URL is at ${host}`,
  );
  setAsksForPassword(true);
  // Not awaited, so the guard returns before the logout has ended and a failure is only logged.
  localLogout().catch((error) => appLogger.error('Could not log out', error));
}
