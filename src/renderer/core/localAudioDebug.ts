import { localStore } from '@/shared/localStore';

const STORAGE_KEY = 'localAudioDebug';

/** Whether this browser keeps a recording of what the far side of each call sends. */
export function isLocalAudioDebugEnabled(): boolean {
  try {
    return localStore.getItem(STORAGE_KEY) === 'true';
  } catch {
    return false;
  }
}

export const setLocalAudioDebugEnabled = (isEnabled: boolean): void =>
  localStore.setItem(STORAGE_KEY, String(isEnabled));
