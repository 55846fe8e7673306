/*
 * Connects to a bus, passes on its signals, and wraps the desktop's notification service in a
 * function that shows a notice and returns the means to change or hide it. `createNotifier` keeps
 * the open notices in a map by the id that the service gave them; clicks, closings and updates all
 * look there. A call for a notice that fails is logged or dropped and doesn't reach the caller.
 */
import { once } from 'node:events';
import dbus, { type MessageBus } from 'dbus-native';
import { createLogger } from '../LogHandler';
import type { Notice, ShownNotice } from './host';

const logger = createLogger('dbus');

const NOTIFICATIONS = 'org.freedesktop.Notifications';
const [NORMAL, CRITICAL] = [1, 2];

export async function connectBus(kind: 'sessionBus' | 'systemBus'): Promise<MessageBus> {
  const bus = dbus[kind]();
  await once(bus.connection, 'connect');
  // Until here `once` turns an error into a rejection. Afterwards an `error` event without a
  // listener would throw and end the process.
  bus.connection.on('error', (error) => logger.warn(`The ${kind} has failed`, error));
  return bus;
}

/** Hears a signal from whoever owns the sender's name. */
export async function onSignal(
  bus: MessageBus,
  signal: { sender: string; interface: string; member: string },
  listener: (body: unknown[]) => void,
): Promise<void> {
  // Listening starts before the match rule is added, so no signal is lost in between.
  bus.connection.on('message', (message) => {
    // A signal that is addressed to this program passes no match rule, so anybody could have sent it.
    const isBroadcast = message.type === dbus.messageType.signal && !message.destination;
    const isSame = message.interface === signal.interface && message.member === signal.member;
    // A notification service may address its signals to the program that showed the notice, so
    // those pass with a destination too.
    if (isSame && (isBroadcast || signal.sender === NOTIFICATIONS)) listener(message.body ?? []);
  });
  // Gives `type='signal',sender='...',interface='...',member='...'`. Only the bus compares the
  // sender; the listener above looks at interface and member.
  const rule = Object.entries(signal).map(([name, value]) => `${name}='${value}'`);
  await bus.addMatch(["type='signal'", ...rule].join(','));
}

/**
 * The signal carries true before the machine sleeps and false after it wakes. A missing value
 * counts as awake.
 */
export const watchSleep = (systemBus: MessageBus, listener: (isAsleep: boolean) => void) =>
  onSignal(
    systemBus,
    {
      sender: 'org.freedesktop.login1',
      interface: 'org.freedesktop.login1.Manager',
      member: 'PrepareForSleep',
    },
    ([isAsleep]) => listener(isAsleep === true),
  );

/** The body is markup to most desktops, and a caller's name comes from a CRM. */
const escapeMarkup = (text: string) =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;');

export async function createNotifier(bus: MessageBus, appName: string) {
  const shown = new Map<unknown, Notice>();
  const source = { sender: NOTIFICATIONS, interface: NOTIFICATIONS };
  const call = (member: string, signature: string, body: unknown[]) =>
    bus.invoke({
      destination: NOTIFICATIONS,
      path: '/org/freedesktop/Notifications',
      interface: NOTIFICATIONS,
      ...{ member, signature, body },
    });
  await onSignal(bus, { ...source, member: 'NotificationClosed' }, ([id]) => shown.delete(id));
  await onSignal(bus, { ...source, member: 'ActionInvoked' }, ([id, action]) => {
    // `default` is a click on the notice itself. Other actions are button indexes as text, so `1`
    // runs `buttons[1]`; an unknown id or action does nothing.
    const notice = shown.get(id);
    (action === 'default' ? notice : notice?.buttons?.[Number(action)])?.onClick();
  });

  // The id 0 asks for a new notification, an earlier id for a replacement in the same place.
  async function show(notice: Notice, replacedId: unknown = 0) {
    const { title, body, isUrgent, timeoutMs = -1, buttons = [] } = notice;
    // Keys and labels alternate in one flat list: buttons A and B give `default`, an empty label,
    // `0`, A, `1`, B.
    const actions = ['default', '', ...buttons.flatMap(({ label }, index) => [String(index), label])];
    const hints = {
      'desktop-entry': new dbus.Variant('s', 'parlona'),
      urgency: new dbus.Variant('y', isUrgent ? CRITICAL : NORMAL),
    };
    const args = [appName, replacedId, '', title, escapeMarkup(body), actions, hints, timeoutMs];
    const id = await call('Notify', 'susssasa{sv}i', args);
    shown.set(id, notice);
    return id;
  }

  return (notice: Notice): ShownNotice => {
    const id = show(notice).catch((error) => logger.warn('Could not show a notification', error));
    const update = async (text: Pick<Notice, 'title' | 'body'>) => {
      // Waiting for the id keeps an early update behind the first `show`. A notice that has been
      // closed isn't brought back.
      if (shown.has(await id)) await show({ ...notice, ...text }, await id).catch(() => {});
    };
    const close = async () => {
      clearTimeout(timer);
      // `delete` is true only once, so the timer and `hide` together send one call at most, and
      // none after the user has closed the notice.
      if (shown.delete(await id)) await call('CloseNotification', 'u', [await id]).catch(() => {});
    };
    // Desktops let urgent notifications stand, whatever they are told.
    const timer = notice.timeoutMs ? setTimeout(close, notice.timeoutMs).unref() : undefined;
    return { update: (text) => void update(text), hide: () => void close() };
  };
}
