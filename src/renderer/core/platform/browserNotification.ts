import { k, type TranslationEntry, t } from '@/i18n';
import type { PlatformNotification } from './platform';

const ICON = '/icon.png';
const CONNECTION_TAG = 'connection';
const CONNECTION_NOTICE_MS = 30_000;
const LOGOUT_NOTICE_MS = 100_000;

/** Notices of the browser. They have no buttons of their own: a click brings the app forward, where the call can be taken. */
export function createBrowserNotification(showWindow: () => void): PlatformNotification {
  const shown = new Map<string, Notification>();

  const close = (tag: string) => {
    shown.get(tag)?.close();
    shown.delete(tag);
  };
  const show = (tag: string, title: string, body: string, options?: NotificationOptions) => {
    if (!('Notification' in window) || Notification.permission !== 'granted') return;
    const notification = new Notification(title, { body, tag, icon: ICON, ...options });
    // Until it has come up, `close` does nothing.
    notification.onshow = () => {
      if (!shown.has(tag)) notification.close();
    };
    notification.onclick = () => {
      showWindow();
      notification.close();
    };
    shown.set(tag, notification);
    return notification;
  };
  const showFor = (durationMs: number, tag: string, title: TranslationEntry, message: TranslationEntry) => {
    // One of the same tag takes the last one's place unseen.
    close(tag);
    // Not by its tag: a later one has a time of its own.
    const notification = show(tag, t(title), t(message));
    setTimeout(() => notification?.close(), durationMs);
  };

  return {
    // All windows of the user ring, and their notices take each other's place.
    incomingCall: ({ id, title, message }) =>
      void show(id, title, message, { tag: 'incoming-call', requireInteraction: true }),
    clearIncomingCall: close,
    onCallAccepted: () => () => {},
    onCallRejected: () => () => {},
    showWelcome: () => {},
    showLogout: () =>
      showFor(
        LOGOUT_NOTICE_MS,
        'logout',
        k.global_notification_logout_title,
        k.global_notification_logout_message,
      ),
    showConnectionLost: () =>
      showFor(
        CONNECTION_NOTICE_MS,
        CONNECTION_TAG,
        k.global_notification_sipConnection_offline_title,
        k.global_notification_sipConnection_offline_message,
      ),
    clearConnectionLost: () => close(CONNECTION_TAG),
  };
}
