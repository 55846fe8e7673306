import { appLogger } from '@/renderer/core/logging';
import { isDesktopApp } from '@/renderer/core/platform/environment';
import { getWorkspaceBaseUrl, isLocalDevHost } from '@/renderer/data';
import { localLogout } from './localLogout';

/** Test environments are for test accounts only; the desktop app chooses its environment itself. */
export function guardTestEnvironment(isTestAccount: boolean): void {
  if (isLocalDevHost() || isTestAccount || isDesktopApp()) return;
  if (location.host === new URL(getWorkspaceBaseUrl()).host) return;
  appLogger.info('Logging out because non-test account is trying to access staging/local environment…');
  localLogout().catch((error) => appLogger.error('Could not log out', error));
}
