/** Everything that the app keeps in local storage. */
export type LocalStorageKey =
  // The login and the user's saved state
  | 'loginTokens'
  | 'loginUserId'
  | 'loginExpired'
  | 'asksForPassword'
  | 'startCache'
  | `remoteConfig:${string}`
  | `persist:${string}`
  | `unsentCallLogs:${string}`
  // Choices made on this computer; `index.html` reads the theme before any script is loaded
  | 'language'
  | `unsentLanguage:${string}`
  | 'theme'
  | 'audioSetupCompleted'
  | 'force-sidebar-collapsed'
  | `last-visited-channel-id:${string}`
  | `contact-center-member-filter-status-${string}`
  | `summaryFormatStyle_${string}`
  // What has been shown already
  | 'welcome-notification'
  | 'lastSeenChangelogItemsIds'
  | 'call-rating-state'
  | 'isDefaultEntitySelectionApplied'
  | `feature-hint-${string}`
  | `${SeenMarkPrefix}_${string}`
  // Switches for developers and support
  | 'debug'
  | 'inbox-events-firestore-link-target'
  | 'localAudioDebug'
  | 'showAllChannels';

/** The kinds of announcement that are marked as seen. */
export type SeenMarkPrefix = 'FA' | 'call_log_configuration';

type LocalStore = {
  getItem(key: LocalStorageKey): string | null;
  setItem(key: LocalStorageKey, value: string): void;
  removeItem(key: LocalStorageKey): void;
  clear(): void;
};

function storage(): LocalStore | undefined {
  try {
    return (globalThis as { localStorage?: LocalStore }).localStorage;
  } catch {
    // With third-party cookies blocked, a frame on another site gets a SecurityError.
    return undefined;
  }
}

export const hasLocalStore = () => storage() !== undefined;

/** Local storage, for the listed keys only. Workers and the desktop shell have none, and find it empty. */
export const localStore: LocalStore & { listKeys(): string[] } = {
  getItem: (key) => storage()?.getItem(key) ?? null,
  setItem: (key, value) => storage()?.setItem(key, value),
  removeItem: (key) => storage()?.removeItem(key),
  clear: () => storage()?.clear(),
  listKeys: () => Object.keys(storage() ?? {}),
};
