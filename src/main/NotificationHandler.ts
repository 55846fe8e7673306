/*
 * Shows the desktop's notices and sends the user's answer to a call on to the main window. At most
 * one call is held as ringing, together with its notice and its grabbed keys, and
 * `clearIncomingCall` gives up all three at once. Accepting or rejecting only sends a message: the
 * call stays held here until it is cleared or another one replaces it.
 */
import { k, t } from '@/i18n';
import { PRODUCT_NAME } from './environment';
import type { Host, HostWindow, Notice, ShownNotice } from './host/host';
import type { PreferencesStore } from './preferencesStore';

const CALL_TIMEOUT_MS = 30_000;
const WELCOME_TIMEOUT_MS = 30_000;
const CONNECTION_TIMEOUT_MS = 30_000;
const LOGOUT_TIMEOUT_MS = 100_000;

type IncomingCall = { id: string; title: string; message: string };

/** The desktop's notifications, and the keys that answer a ringing call from any program. */
export class NotificationHandler {
  readonly #host: Host;
  readonly #preferences: PreferencesStore;
  readonly #mainWindow: HostWindow;
  #ringing: { id: string; notice?: ShownNotice; releaseKeys: ((() => void) | undefined)[] } | undefined;
  #connectionLost: ShownNotice | undefined;

  constructor(host: Host, preferences: PreferencesStore, mainWindow: HostWindow) {
    this.#host = host;
    this.#preferences = preferences;
    this.#mainWindow = mainWindow;
  }

  showIncomingCall({ id, title, message }: IncomingCall): void {
    // A caller's name can come late, and a new notice would open under the pointer.
    if (id === this.#ringing?.id) {
      this.#ringing.notice?.update({ title, body: message });
      return;
    }
    // Another call may still be held. Its keys have to be released before the same ones are
    // grabbed for this call, and its notice would otherwise stay with nothing left to hide it.
    this.clearIncomingCall();
    const accept = () => this.#mainWindow.send('onCallAccepted', id);
    const reject = () => this.#mainWindow.send('onCallRejected', id);
    const { globalShortcuts, acceptCallShortcut, declineCallShortcut } = this.#preferences.get();
    // Yields undefined when shortcuts are switched off, the accelerator is empty or the host can't
    // grab keys. That is why the release below is called with `?.`.
    const grab = (accelerator: string, onPress: () => void) =>
      globalShortcuts && accelerator ? this.#host.grabKeys?.(accelerator, onPress) : undefined;
    const notice = this.#show({
      title,
      body: message,
      isUrgent: true,
      timeoutMs: CALL_TIMEOUT_MS,
      buttons: [
        { label: t(k.global_button_acceptCall_label), onClick: accept },
        { label: t(k.global_button_rejectCall_label), onClick: reject },
      ],
    });
    const releaseKeys = [grab(acceptCallShortcut, accept), grab(declineCallShortcut, reject)];
    this.#ringing = { id, notice, releaseKeys };
  }

  /** Without an id, whichever call rings. */
  clearIncomingCall(id = this.#ringing?.id): void {
    // A late clear for call A must not take away the notice of call B, which rings by now. With no
    // call and no id both sides are undefined, and the rest does nothing.
    if (id !== this.#ringing?.id) return;
    this.#ringing?.notice?.hide();
    for (const release of this.#ringing?.releaseKeys ?? []) release?.();
    this.#ringing = undefined;
  }

  showWelcome(): void {
    this.#show({
      title: t(k.global_notification_welcome_1),
      body: t(k.global_notification_welcome_2, PRODUCT_NAME),
      timeoutMs: WELCOME_TIMEOUT_MS,
    });
  }

  showLogout(): void {
    this.#show({
      title: t(k.global_notification_logout_title),
      body: t(k.global_notification_logout_message),
      timeoutMs: LOGOUT_TIMEOUT_MS,
    });
  }

  showConnectionLost(): void {
    // Hides the earlier notice first, as the field keeps just one and the older could no longer be
    // hidden.
    this.clearConnectionLost();
    this.#connectionLost = this.#show({
      title: t(k.global_notification_sipConnection_offline_title),
      body: t(k.global_notification_sipConnection_offline_message),
      timeoutMs: CONNECTION_TIMEOUT_MS,
    });
  }

  clearConnectionLost(): void {
    this.#connectionLost?.hide();
    this.#connectionLost = undefined;
  }

  #show(notice: Omit<Notice, 'onClick'>) {
    // Adds the same click to each notice: it brings up the main window. Gives undefined on a host
    // without notifications, so callers use `?.` on the result.
    return this.#host.notify?.({ ...notice, onClick: () => void this.#mainWindow.show() });
  }
}
