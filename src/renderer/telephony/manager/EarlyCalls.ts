import { within } from '@/renderer/core/waiting';
import type { CallStore } from '../contracts';

const START_LIMIT_MS = 10_000;

/** Incoming calls that arrive after the registration but before the lists of channels and audio devices, which they need. */
export class EarlyCalls {
  readonly #store: CallStore;
  readonly #callIds = new Set<string>();
  /** After this, no devices means that there are none. */
  readonly #devicesDueAt = Date.now() + START_LIMIT_MS;

  constructor(store: CallStore) {
    this.#store = store;
  }

  get mustWait(): boolean {
    const { account, settings } = this.#store.getState();
    return (
      account.channels.length === 0 || (settings.devices.length === 0 && Date.now() < this.#devicesDueAt)
    );
  }

  /** Waits for the lists, with a limit. False when the call was dropped meanwhile. */
  async hold(callId: string): Promise<boolean> {
    this.#callIds.add(callId);
    let unsubscribe = () => {};
    const loaded = new Promise<void>((resolve) => {
      unsubscribe = this.#store.subscribe(() => this.mustWait || resolve());
    });
    await within(START_LIMIT_MS, loaded, () => {});
    unsubscribe();
    return this.#callIds.delete(callId);
  }

  /** The caller gave up, or another device answered. */
  drop(callId: string): void {
    this.#callIds.delete(callId);
  }

  dropAll(): void {
    this.#callIds.clear();
  }
}
