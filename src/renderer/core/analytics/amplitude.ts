/*
 * Sends usage events, user properties and hashed identities to Amplitude. The exported functions
 * hand a callback to `withSdk`, which loads and initialises the SDK on first use and shares that
 * one promise with later calls. Tracking and identifying return at once, and a failure ends as a
 * warning in the log.
 */
import { getBuildSettings } from '@/renderer/data';
import { localStore } from '@/shared/localStore';
import { anonymizePath } from '../logging/anonymizePath';
import { appLogger } from '../logging/loggers';
import { getTrackingClient } from '../platform/environment';
import { sha256 } from '../sha256';
import type { AnalyticsEvent } from './analyticsEvents';

type UserProperty = string | number | boolean | string[] | null | undefined;
type Sdk = typeof import('@amplitude/analytics-browser');

let sdk: Promise<Sdk> | undefined;

/** Without a key nothing is loaded and nothing is sent. */
function withSdk(run: (sdk: Sdk) => unknown): Promise<void> {
  const key = getBuildSettings().VITE_AMPLITUDE_API_KEY;
  if (!key) return Promise.resolve();
  // The promise is stored before loading ends, so calls made meanwhile wait for the same
  // initialisation instead of starting another.
  sdk ??= import('@amplitude/analytics-browser').then(async (loaded) => {
    await loaded.init(key, { autocapture: false, serverZone: 'EU' }).promise;
    return loaded;
  });
  // Callbacks that return a promise are awaited too, so their rejections end in the same warning.
  return sdk.then(run).then(
    () => {},
    (error) => appLogger.warn('Could not reach analytics', error),
  );
}

export function amplitudeTrack({ name, properties }: AnalyticsEvent): void {
  // The page is described when the callback runs, not when the event is reported. Its fields come
  // last and win over event properties of the same name.
  void withSdk((amplitude) => amplitude.track(name, { ...properties, ...describePage() }));
}

/** Adds values to list properties of the user (or takes them out), then sends the event. */
export function amplitudeTrackWithUpdatedUserProps(
  event: AnalyticsEvent,
  userProps: Record<string, string | string[] | null>,
  insert: boolean,
): void {
  void withSdk((amplitude) => {
    const identify = new amplitude.Identify();
    for (const [name, values] of Object.entries(userProps)) {
      if (values === null) continue;
      if (insert) identify.postInsert(name, values);
      else identify.remove(name, values);
    }
    amplitude.identify(identify);
  });
  // Both callbacks wait for the same promise and run in the order they were added, so the identify
  // call precedes the event.
  amplitudeTrack(event);
}

export function amplitudeUpdateUserProperty(name: string, value: UserProperty): void {
  void withSdk((amplitude) => {
    const identify = new amplitude.Identify();
    amplitude.identify(
      value === null || value === undefined ? identify.unset(name) : identify.set(name, value),
    );
  });
}

/** User and account leave the app as digests only. */
export function identifyAnalyticsUser(userId: string, accountId: string): void {
  void withSdk(async (amplitude) => {
    // Both digests are awaited first, so user and group change in one step.
    const [user, account] = await Promise.all([sha256(userId), sha256(accountId)]);
    amplitude.setUserId(user);
    amplitude.setGroup('account', account);
  });
}

export const flushAnalytics = () => withSdk((amplitude) => amplitude.flush().promise);

function describePage() {
  const path = anonymizePath(window.location.hash || window.location.pathname);
  return {
    client: getTrackingClient(),
    page_location: `${window.location.origin}/#${path}`,
    page_url: `${window.location.origin}/#${path}`,
    page_title: document.title,
    page_path: path,
    is_sidebar_force_collapsed: localStore.getItem('force-sidebar-collapsed') === 'true',
  };
}
