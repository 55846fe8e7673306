import { routePaths } from '@/renderer/core/paths';
import { PlatformBridge } from '@/renderer/core/platform';
import type { UserDocument } from '@/renderer/data';
import type { GuardedNavigate } from '@/renderer/store';
import { localStore } from '@/shared/localStore';

/** The wizard is passed once for each user, the audio setup once on each computer. */
export function getStartPath({ completed, path }: UserDocument['onboarding']): string {
  if (!completed) return path.startsWith(`${routePaths.setup}/`) ? path : routePaths.setup;
  return localStore.getItem('audioSetupCompleted') ? routePaths.main : routePaths.audioSetup;
}

/** Marks this computer as set up and opens the main view. */
export function leaveSetup(navigate: GuardedNavigate): void {
  localStore.setItem('audioSetupCompleted', 'true');
  PlatformBridge.window.resizeWindow();
  navigate(routePaths.personalChannel, false, { replace: true });
}
