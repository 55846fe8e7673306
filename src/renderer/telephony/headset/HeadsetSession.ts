/*
 * Ties one call to the headset chosen in the store. The constructor hands the device to the
 * manager and keeps a promise of its readiness; each signal waits for that promise before it
 * touches the manager. The latest signal is kept as a function, so a change of device can replay
 * it on the new one. Button reports come back through three handlers, which emit an event and then
 * update the lamps. Failures end in the log, and after destroyAndCleanup no signal starts any
 * more.
 */
import EventEmitter from 'eventemitter3';
import { callLogger } from '@/renderer/core/logging';
import type { CallStore } from '../contracts';
import type { HeadsetManager, HeadsetObserver } from './HeadsetManager';
import { HidControlType } from './headsetReports';

interface HeadsetSessionEvents {
  onHeadsetAcceptCall: () => void;
  /** The user refused a ringing call or hung up. */
  onHeadsetTerminateCall: () => void;
}

/** Lets one call ring on the chosen headset and be answered and ended there. No call ever waits for it. */
export class HeadsetSession extends EventEmitter<HeadsetSessionEvents> {
  readonly #manager: HeadsetManager;
  readonly #store: CallStore;
  /**
   * The device last handed to the manager; null when there is none to use.
   */
  #choice: HIDDevice | null;
  #isDestroyed = false;
  /** False when the headset can't be used or another one was chosen meanwhile. */
  #deviceReady: Promise<boolean>;
  /** Tells the headset how far the call has come. */
  #signal = () => {};
  readonly #unsubscribe: () => void;

  constructor(manager: HeadsetManager, store: CallStore) {
    super();
    this.#manager = manager;
    this.#store = store;
    this.#choice = this.#getChoice();
    // Reads the choice set in the line above, so the two can't swap places.
    this.#deviceReady = this.#applyChoice();
    this.#unsubscribe = store.subscribe(() => {
      const choice = this.#getChoice();
      // Plugged in again, it is another device by the same name.
      if (choice === this.#choice) return;
      this.#choice = choice;
      // Must be replaced before the signal runs, because the signal waits for the promise it finds
      // at that moment.
      this.#deviceReady = this.#applyChoice();
      this.#signal();
    });
  }

  signalIncomingCall(): void {
    this.#signal = () =>
      this.#whenReady('Could not signal incoming call', () =>
        this.#manager.signalIncomingCall(this.#handleAccept, this.#handleReject),
      );
    this.#signal();
  }

  signalEstablishedCall(): void {
    // Takes the ringing observers away first: the hook switch would otherwise still count as an
    // accept during the call.
    this.#signal = () =>
      this.#whenReady('Could not signal established call', async () => {
        await this.#manager.unsubscribeIncomingCall(this.#handleAccept, this.#handleReject, true);
        // The call may have ended while the first write waited its turn; going on would subscribe
        // an observer that nobody removes.
        if (!this.#isDestroyed) await this.#manager.signalEstablishedCall(this.#handleTerminate);
      });
    this.#signal();
  }

  destroyAndCleanup(): void {
    // Set first, so signals that still wait for the device find it and stop.
    this.#isDestroyed = true;
    this.#unsubscribe();
    this.removeAllListeners();
    this.#run('Could not execute function', () =>
      this.#manager.removeCallbacksAndCleanup(this.#handleAccept, this.#handleReject, this.#handleTerminate),
    );
  }

  #getChoice(): HIDDevice | null {
    const { hidDevices, selectedDeviceName, isHidEnabled } = this.#store.getState().hidDevices;
    if (!isHidEnabled) return null;
    return hidDevices.find(({ productName }) => productName === selectedDeviceName) ?? null;
  }

  /**
   * Gives true for a null device as well: signals then reach a manager without a device, which
   * writes nothing.
   */
  async #applyChoice(): Promise<boolean> {
    const device = this.#choice;
    // If B is chosen while A is still waiting, A's run finds B here and reports false, even when
    // opening A succeeded.
    const isStillWanted = () => device === this.#choice && !this.#isDestroyed;
    try {
      await this.#manager.setHeadsetDevice(device);
      if (isStillWanted()) return true;
    } catch (error) {
      // A failure of a device that is no longer wanted, such as its aborted wait for the lock, is
      // no warning.
      if (isStillWanted()) {
        callLogger.warn(`Could not set headset device ${device?.productName}`, error);
        return false;
      }
    }
    callLogger.info(`Selected Headset changed, aborting setting Hid Device: ${device?.productName}`);
    return false;
  }

  /**
   * Keeps the promise of the device that was current at the call. If that device is replaced, this
   * signal lapses and the store subscription sends it anew.
   */
  #whenReady(failure: string, signal: () => Promise<void>): void {
    const deviceReady = this.#deviceReady;
    this.#run(failure, async () => {
      if ((await deviceReady) && !this.#isDestroyed) await signal();
    });
  }

  #run(failure: string, operation: () => Promise<void>): void {
    operation().catch((error) => callLogger.warn(failure, error));
  }

  /**
   * The handlers are fields, not methods, because the manager can remove an observer only by the
   * same function object.
   */
  readonly #handleAccept: HeadsetObserver = (isSet) => {
    if (!isSet) return;
    callLogger.info('🎧 Accepting incoming call from HeadsetSession');
    this.emit('onHeadsetAcceptCall');
    this.#stopRinging(true);
  };

  readonly #handleReject: HeadsetObserver = (isSet, controlType) => {
    // A switch stands on "set" at rest and opens when the user refuses.
    if (isSet === (controlType === HidControlType.ToggleSwitch)) return;
    callLogger.info('🎧 Rejecting incoming call from HeadsetSession');
    this.emit('onHeadsetTerminateCall');
    this.#stopRinging(false);
  };

  readonly #handleTerminate: HeadsetObserver = (isSet) => {
    // A set bit is the lifted hook; only its return to 0 hangs up.
    if (isSet) return;
    callLogger.info('🎧 Terminating established call from HeadsetSession');
    this.emit('onHeadsetTerminateCall');
    this.#run('Could not execute function', () =>
      this.#manager.unsubscribeEstablishedCall(this.#handleTerminate),
    );
  };

  /**
   * The flag becomes the off-hook lamp: on after an accept, off after a refusal.
   */
  #stopRinging(isAccepted: boolean): void {
    this.#run('Could not execute function', () =>
      this.#manager.unsubscribeIncomingCall(this.#handleAccept, this.#handleReject, isAccepted),
    );
  }
}
