import { createAction } from '@reduxjs/toolkit';
import { replaceEqualDeep } from '@tanstack/react-query';
import { followLocalStore } from '@/renderer/core/followLocalStore';
import { appLogger } from '@/renderer/core/logging';
import { settingsEvents } from '@/renderer/core/platform';
import { localStore } from '@/shared/localStore';
import { isRecord, persistMigrations, type SavedState } from './persistMigrations';

const VERSION = 12;
const SAVE_DELAY_MS = 100;

/** Root keys that are saved, whole or only with the named fields. Nothing secret may be added here. */
const SAVED_FIELDS: Record<string, 'all' | string[]> = {
  settings: 'all',
  providers: 'all',
  devices: 'all',
  phones: 'all',
  favorites: ['favorites', 'favoritesViewOpened'],
  account: ['channelSettings'],
  accountFeatureFlags: 'all',
  hidDevices: ['selectedDeviceName', 'isHidEnabled'],
};

const storageKey = (userId: string) => `persist:${userId}` as const;

function pickSaved(state: SavedState): SavedState {
  const saved: SavedState = {};
  for (const [key, fields] of Object.entries(SAVED_FIELDS)) {
    const slice = state[key];
    if (!isRecord(slice)) continue;
    saved[key] =
      fields === 'all'
        ? slice
        : Object.fromEntries(fields.filter((field) => field in slice).map((field) => [field, slice[field]]));
  }
  return saved;
}

function parse(text: unknown): unknown {
  try {
    return JSON.parse(String(text));
  } catch {
    return undefined;
  }
}

/** Every member of the saved text is a JSON text of its own; an unreadable one costs only itself. */
function readSaved(userId: string): SavedState {
  const members = parse(localStore.getItem(storageKey(userId)));
  if (!isRecord(members)) return {};
  const values = Object.entries(members).map(([key, member]) => [key, parse(member)]);
  return Object.fromEntries(values.filter(([, value]) => value !== undefined));
}

const versionOf = ({ _persist }: SavedState): number =>
  isRecord(_persist) && typeof _persist.version === 'number' ? _persist.version : -1;

function migrate(saved: SavedState): SavedState {
  const { _persist, ...state } = saved;
  let migrated: SavedState = state;
  for (let version = Math.max(versionOf(saved), 0) + 1; version <= VERSION; version++) {
    migrated = persistMigrations[version]!(migrated);
  }
  return migrated;
}

/** Saved values win; what the saved state lacks keeps its current value. */
function merge(current: unknown, saved: unknown): unknown {
  if (!isRecord(current) || !isRecord(saved)) return saved;
  const merged = Object.entries(saved).map(([key, value]) => [
    key,
    Object.hasOwn(current, key) ? merge(current[key], value) : value,
  ]);
  return { ...current, ...Object.fromEntries(merged) };
}

/** The given state with everything in it that this user's last run saved. */
export function restoreState<State extends object>(userId: string, initialState: State): State {
  try {
    return merge(initialState, pickSaved(migrate(readSaved(userId)))) as State;
  } catch (error) {
    appLogger.warn('Could not restore the saved state', error);
    return initialState;
  }
}

/** Other windows of the user save too: what hasn't changed here since `before` stays as they have stored it. */
function keepOthersChanges(own: unknown, before: unknown, stored: unknown): unknown {
  if (own === before) return stored;
  const base = before === undefined ? {} : before;
  if (!isRecord(own) || !isRecord(base) || !isRecord(stored)) return own;
  // Entries that only the others know count too, and so do deletions on either side.
  const keys = Object.keys({ ...stored, ...own });
  const kept = keys.map((key) => [key, keepOthersChanges(own[key], base[key], stored[key])]);
  return Object.fromEntries(kept.filter(([, value]) => value !== undefined));
}

let isPaused = false;

/** Saves nothing more until the page is loaded anew, for whoever clears the storage and wants it to stay clear. */
export const pauseSaving = (): void => {
  isPaused = true;
};

/** Brings the whole next state, with what another window has changed. */
export const takeOverState = createAction<object>('persistence/takeOverState');

/** The user's choices, as the other windows have saved them. All else comes to each window from the server. */
function followChoices(state: SavedState, saved: SavedState): SavedState {
  const { settings, hidDevices, account } = merge(state, saved) as Record<string, SavedState>;
  // What a window shows is its own affair, and it lists the devices itself.
  const { devices, inboxViewState, channelViewState } = state.settings as SavedState;
  const followed = {
    settings: { ...settings, devices, inboxViewState, channelViewState },
    hidDevices,
    account,
  };
  // A running call takes a new object for another microphone.
  return replaceEqualDeep(state, { ...state, ...followed });
}

type Store = {
  getState(): object;
  subscribe(listener: () => void): () => void;
  dispatch(action: ReturnType<typeof takeOverState>): unknown;
};

/**
 * Saves after every change of a saved part, at the latest when the page closes, and follows the choices that are made
 * in other windows; returns the stop function.
 */
export function saveChanges(userId: string, store: Store): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let lastSeen: SavedState | undefined;
  let lastSaved = pickSaved(store.getState() as SavedState);

  const save = () => {
    clearTimeout(timer);
    timer = undefined;
    if (isPaused) return;
    const state = pickSaved(store.getState() as SavedState);
    lastSeen = state;
    try {
      const stored = readSaved(userId);
      const saved = versionOf(stored) === VERSION ? keepOthersChanges(state, lastSaved, stored) : state;
      const members = { ...(saved as SavedState), _persist: { version: VERSION, rehydrated: true } };
      const texts = Object.entries(members).map(([key, value]) => [key, JSON.stringify(value)]);
      localStore.setItem(storageKey(userId), JSON.stringify(Object.fromEntries(texts)));
      lastSaved = state;
    } catch (error) {
      appLogger.warn('Could not save the state', error);
    }
  };
  const saveNow = () => {
    if (timer !== undefined) save();
  };

  const unsubscribe = store.subscribe(() => {
    const state = store.getState() as Record<string, SavedState>;
    const hasChanged = Object.entries(SAVED_FIELDS).some(([key, fields]) => {
      const seen = lastSeen?.[key] as SavedState | undefined;
      return fields === 'all'
        ? state[key] !== seen
        : fields.some((field) => state[key]![field] !== seen?.[field]);
    });
    if (hasChanged) timer ??= setTimeout(save, SAVE_DELAY_MS);
  });
  const stopFollowing = followLocalStore(storageKey(userId), () => {
    saveNow();
    const stored = readSaved(userId);
    if (versionOf(stored) !== VERSION) return;
    store.dispatch(takeOverState(followChoices(store.getState() as SavedState, pickSaved(stored))));
    // Written back, it would go to and fro between the windows.
    clearTimeout(timer);
    timer = undefined;
    lastSeen = pickSaved(store.getState() as SavedState);
    lastSaved = lastSeen;
  });
  addEventListener('pagehide', saveNow);
  settingsEvents.on('restarting', saveNow);
  return () => {
    unsubscribe();
    stopFollowing();
    removeEventListener('pagehide', saveNow);
    settingsEvents.off('restarting', saveNow);
    saveNow();
  };
}
