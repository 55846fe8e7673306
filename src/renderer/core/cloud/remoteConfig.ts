import type { RemoteConfig } from 'firebase/remote-config';
import { localStore } from '@/shared/localStore';
import { appLogger } from '../logging';
import { getLocalHost, startCloud } from './cloudApp';

const DEFAULTS: Record<string, string | number | boolean> = {
  /** Share of the accounts, in percent, that get the new transfer. */
  NEW_ZEL_TRANSFER: 0,
  NEW_ZEL_TRANSFER_CONCIERGE_ONLY: 0,
};
const FETCH_LIMIT_MS = 10_000;

type Read = (key: string) => string | undefined;
/** A call can begin before the client is loaded; until then a copy of the last run's values answers. */
const readCopy: Read = (key) => localStore.getItem(`remoteConfig:${key}`) ?? undefined;
let read = readCopy;
let started: Promise<void> | undefined;

/** Resolves as soon as the values of the last run can be read; new ones are fetched and followed behind that. */
export function startRemoteConfig(): Promise<void> {
  started ??= loadRemoteConfig();
  return started;
}

async function loadRemoteConfig(): Promise<void> {
  try {
    const sdk = await import('firebase/remote-config');
    const host = getLocalHost();
    if (host) {
      const { prepareLocalInstallation } = await import('./localInstallation');
      await prepareLocalInstallation(startCloud().app, host.origin);
    }
    const config = sdk.getRemoteConfig(startCloud().app);
    config.settings.fetchTimeoutMillis = FETCH_LIMIT_MS;
    await sdk.ensureInitialized(config);
    read = (key) => {
      const value = sdk.getValue(config, key);
      return value.getSource() === 'remote' ? value.asString() : readCopy(key);
    };
    void followRemoteConfig(sdk, config);
  } catch (error) {
    appLogger.warn('Could not start the remote configuration', error);
  }
}

async function followRemoteConfig(sdk: typeof import('firebase/remote-config'), config: RemoteConfig) {
  const keepCopy = () => {
    for (const [key, fallback] of Object.entries(DEFAULTS)) {
      localStore.setItem(`remoteConfig:${key}`, sdk.getString(config, key) || String(fallback));
    }
  };
  try {
    await sdk.fetchAndActivate(config);
    keepCopy();
  } catch (error) {
    appLogger.warn('Could not fetch the remote configuration', error);
  }
  sdk.onConfigUpdate(config, {
    next: () => void sdk.activate(config).then(keepCopy),
    error: (error) => appLogger.warn('The remote configuration is no longer followed', error),
    complete: () => {},
  });
}

export const isRemoteConfigKnown = (): boolean => Object.keys(DEFAULTS).some(readCopy);

const getRemoteConfigString = (key: string): string => read(key) ?? String(DEFAULTS[key] ?? '');
export const getRemoteConfigNumber = (key: string): number => Number(getRemoteConfigString(key)) || 0;
