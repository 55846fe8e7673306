import { getWorkspaceBaseUrl, isLocalDevHost } from '@/renderer/data';
import { appLogger } from '../logging';
import { isDesktopApp } from '../platform/environment';
import { localLogout } from './localLogout';

/** Test environments are for test accounts only; the desktop app chooses its environment itself. */
export function guardTestEnvironment(isTestAccount: boolean): void {
  if (isLocalDevHost() || isTestAccount || isDesktopApp()) return;
  if (location.host === new URL(getWorkspaceBaseUrl()).host) return;
  appLogger.info('Logging out because non-test account is trying to access staging/local environment…');
  localLogout().catch((error) => appLogger.error('Could not log out', error));
}
