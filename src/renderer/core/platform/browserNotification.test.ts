import { expect, onTestFinished, test, vi } from 'vitest';
import { createBrowserNotification } from './browserNotification';

// The first notice's timer fires at 30 s, the second's at 50 s. At 40 s the second must still be
// open, at 60 s it is gone.
test('each loss of the connection is shown for half a minute of its own', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const open = new Set<object>();
  class Notice {
    static permission = 'granted';
    constructor() {
      open.add(this);
    }
    close = () => open.delete(this);
  }
  vi.stubGlobal('Notification', Notice);
  const notification = createBrowserNotification(() => {});
  notification.showConnectionLost();
  notification.clearConnectionLost();
  vi.advanceTimersByTime(20_000);
  notification.showConnectionLost();
  vi.advanceTimersByTime(20_000);
  expect(open.size).toBe(1);
  vi.advanceTimersByTime(20_000);
  expect(open.size).toBe(0);
});

test('a call that ends before its notice has come up leaves none behind', () => {
  const notice = {
    isUp: false,
    isOpen: true,
    onshow: () => {},
    close: () => {
      if (notice.isUp) notice.isOpen = false;
    },
  };
  // A constructor that returns an object makes `new` yield it, so the test holds the very notice
  // that the code sets `onshow` on.
  const Notice = Object.assign(
    function create() {
      return notice;
    },
    { permission: 'granted' },
  );
  vi.stubGlobal('Notification', Notice);
  const notification = createBrowserNotification(() => {});
  notification.incomingCall({ id: 'call', title: 'Call', message: '' });
  notification.clearIncomingCall('call');
  notice.isUp = true;
  notice.onshow();
  expect(notice.isOpen).toBe(false);
});

test('of two windows that ring for one call only the later shows its notice', () => {
  // Keyed by tag, as a browser lets a new notice replace the one with the same tag.
  const shown = new Map<string | undefined, string>();
  class Notice {
    static permission = 'granted';
    constructor(title: string, { tag }: NotificationOptions) {
      shown.set(tag, title);
    }
  }
  vi.stubGlobal('Notification', Notice);
  for (const id of ['first-window', 'second-window']) {
    createBrowserNotification(() => {}).incomingCall({ id, title: id, message: '' });
  }
  expect([...shown.values()]).toEqual(['second-window']);
});
