import { within } from '@/renderer/core/waiting';
import type { CallStore } from '../contracts';

const HOLD_LIMIT_MS = 10_000;
/** A computer that is busy with its own start may take that long to list its audio devices. */
const DEVICES_LIMIT_MS = 30_000;

/**
 * Incoming calls that can't ring yet: the lists of channels and audio devices, which they need, may come after the
 * registration, and the call before may still be put away.
 */
export class EarlyCalls {
  readonly #store: CallStore;
  readonly #calls = new Set<{ callId: string; isDropped: boolean }>();
  /** After this, no devices means that there are none. */
  readonly #devicesDueAt = Date.now() + DEVICES_LIMIT_MS;

  constructor(store: CallStore) {
    this.#store = store;
  }

  /** Waits for the lists, with a limit, and for what else has to be done first. False when the call was dropped meanwhile. */
  async hold(callId: string, prepare: () => Promise<void>): Promise<boolean> {
    const call = { callId, isDropped: false };
    this.#calls.add(call);
    if (this.#areListsMissing) await this.#waitForLists();
    if (!call.isDropped) await prepare();
    this.#calls.delete(call);
    return !call.isDropped;
  }

  /** The caller gave up, or another device answered. */
  drop(callId: string): void {
    for (const call of this.#calls) if (call.callId === callId) call.isDropped = true;
  }

  dropAll(): void {
    for (const call of this.#calls) call.isDropped = true;
  }

  get #areListsMissing(): boolean {
    const { account, settings } = this.#store.getState();
    return (
      account.channels.length === 0 || (settings.devices.length === 0 && Date.now() < this.#devicesDueAt)
    );
  }

  async #waitForLists(): Promise<void> {
    let unsubscribe = () => {};
    const loaded = new Promise<void>((resolve) => {
      unsubscribe = this.#store.subscribe(() => this.#areListsMissing || resolve());
    });
    await within(HOLD_LIMIT_MS, loaded, () => {});
    unsubscribe();
  }
}
