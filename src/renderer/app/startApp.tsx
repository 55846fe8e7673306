import { createRoot } from 'react-dom/client';
import { getInterfaceLanguage } from '@/i18n';
import { startCloud, startRemoteConfig } from '@/renderer/core/cloud';
import { initDorixClient } from '@/renderer/core/http';
import { startLogging } from '@/renderer/core/logging';
import { connectCrmFrame } from '@/renderer/core/platform';
import { getBuildSettings } from '@/renderer/data';
import { App } from './App';
import { hideStartupSpinner } from './hideStartupSpinner';

export function startApp(container: HTMLElement): void {
  try {
    getBuildSettings();
  } catch (error) {
    // Whoever builds the app sees at once what is missing.
    hideStartupSpinner();
    container.textContent = (error as Error).message;
    throw error;
  }
  document.documentElement.lang = getInterfaceLanguage().toLowerCase();
  startLogging();
  startCloud();
  initDorixClient();
  connectCrmFrame();
  createRoot(container).render(<App />);
  // No first view asks for it.
  requestIdleCallback(() => void startRemoteConfig(), { timeout: 2000 });
}
