import { within } from '@/renderer/core/waiting';
import type { CallStore } from '../contracts';

const CHANNELS_LIMIT_MS = 10_000;

/** Incoming calls that arrive after the registration but before the first channel list, which they need. */
export class EarlyCalls {
  readonly #store: CallStore;
  readonly #callIds = new Set<string>();

  constructor(store: CallStore) {
    this.#store = store;
  }

  get mustWait(): boolean {
    return this.#store.getState().account.channels.length === 0;
  }

  /** Waits for the list, with a limit. False when the call was dropped meanwhile. */
  async hold(callId: string): Promise<boolean> {
    this.#callIds.add(callId);
    let unsubscribe = () => {};
    const loaded = new Promise<void>((resolve) => {
      unsubscribe = this.#store.subscribe(() => this.mustWait || resolve());
    });
    await within(CHANNELS_LIMIT_MS, loaded, () => {});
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
