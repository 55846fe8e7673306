import { createRoot } from 'react-dom/client';
import { getInterfaceLanguage, setLanguageSource } from '@/i18n';
import { readLastVisitedChannel } from '@/renderer/channels/view/lastVisitedChannel';
import { handAnswerToFrame } from '@/renderer/core/auth';
import { isRemoteConfigKnown, startRemoteConfig } from '@/renderer/core/cloud';
import { guardStrayPresses } from '@/renderer/core/guardStrayPresses';
import { hideStartupSpinner } from '@/renderer/core/hideStartupSpinner';
import { initDorixClient } from '@/renderer/core/http';
import { startLogging } from '@/renderer/core/logging';
import { routePaths } from '@/renderer/core/paths';
import { connectCrmFrame } from '@/renderer/core/platform';
import { whenIdle } from '@/renderer/core/waiting';
import { getBuildSettings } from '@/renderer/data';
import { getStartPath } from '@/renderer/settings/setup/setupProgress';
import { readStartCache } from '@/renderer/store';
import { rememberFocus } from '@/renderer/ui';
import { hasLocalStore } from '@/shared/localStore';
import { App } from './App';
import { readLastUserId } from './followAuthState';
import { StorageDeniedScreen } from './login/StorageDeniedScreen';

export function startApp(container: HTMLElement): void {
  if (handAnswerToFrame()) return;
  try {
    getBuildSettings();
  } catch (error) {
    // Whoever builds the app sees at once what is missing.
    hideStartupSpinner();
    container.textContent = (error as Error).message;
    throw error;
  }
  // Another window may choose another one; this page speaks it once it is loaded anew.
  const language = getInterfaceLanguage();
  setLanguageSource(() => language);
  document.documentElement.lang = language.toLowerCase();
  guardStrayPresses();
  rememberFocus();
  if (!hasLocalStore()) {
    createRoot(container).render(<StorageDeniedScreen />);
    return;
  }
  startLogging();
  initDorixClient();
  connectCrmFrame();
  openLastChannel();
  // Not at once with `flushSync`: the relay worker can't start while the page is busy. The first view would come some 6 ms
  // sooner, but the channels, which dialling needs, some 25 ms later.
  createRoot(container).render(<App />);
  // It decides how a call is transferred, so a browser without a copy can't leave it until after the channels.
  if (!isRemoteConfigKnown()) whenIdle(() => void startRemoteConfig(), 2000);
}

/** Where the last run's documents lead to the main view, the first render is that view and no chain of redirects. */
function openLastChannel() {
  const userId = readLastUserId();
  const user = userId && readStartCache(userId)?.user;
  const hasRoute = !['', '#/'].includes(location.hash);
  if (!user || hasRoute || getStartPath(user.onboarding) !== routePaths.main) return;
  history.replaceState(null, '', `#${routePaths.channel(readLastVisitedChannel(user.masterSipId))}`);
}
