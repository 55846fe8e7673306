import pLimit from 'p-limit';
import { callLogger } from '@/renderer/core/logging';
import {
  type HeadsetInput,
  type HeadsetLayout,
  type HeadsetOutput,
  HidControlType,
  parseHeadsetLayout,
} from './headsetReports';

export type HeadsetObserver = (isSet: boolean, controlType: HidControlType) => void;

/** All windows share the headset. Those that ring wait here for the one that has it. */
const LOCK = 'headset';

/** Drives the chosen headset: its buttons in, its ringer and lights out. It is open only during a call. */
export class HeadsetManager {
  #device: HIDDevice | null = null;
  #layout: HeadsetLayout | null = null;
  readonly #observers: Record<HeadsetInput, Set<HeadsetObserver>> = {
    HOOK_SWITCH: new Set(),
    DROP: new Set(),
  };
  readonly #activeOutputs = new Set<HeadsetOutput>();
  #hasRetriggered = false;
  /** A device takes one operation at a time. */
  readonly #inTurn = pLimit(1);
  #claim = new AbortController();
  #releaseLock = () => {};

  /** Fails for a device that can't be opened or is no telephony headset, and when another choice ends the wait for it. */
  setHeadsetDevice(device: HIDDevice | null): Promise<void> {
    this.#claim.abort();
    this.#claim = new AbortController();
    const { signal } = this.#claim;
    return this.#inTurn(async () => {
      await this.#close();
      if (!device) return;
      const layout = parseHeadsetLayout(device);
      await this.#takeLock(signal);
      if (!device.opened) await device.open();
      callLogger.info('🎧 Device opened');
      this.#device = device;
      this.#layout = layout;
      this.#activeOutputs.clear();
      device.addEventListener('inputreport', this.#handleReport);
      await this.#writeOutputs(['OFF_HOOK', 'RING', 'RINGER']);
    });
  }

  subscribe(input: HeadsetInput, observer: HeadsetObserver): void {
    this.#observers[input].add(observer);
  }

  unsubscribe(input: HeadsetInput, observer: HeadsetObserver): void {
    this.#observers[input].delete(observer);
  }

  sendToDevice(states: Partial<Record<HeadsetOutput, boolean>>): Promise<void> {
    return this.#inTurn(async () => {
      const outputs = Object.keys(states) as HeadsetOutput[];
      for (const output of outputs) {
        if (states[output]) this.#activeOutputs.add(output);
        else this.#activeOutputs.delete(output);
      }
      await this.#writeOutputs(outputs);
    });
  }

  setRingingState(isRinging: boolean): Promise<void> {
    return this.sendToDevice({ RINGER: isRinging, RING: isRinging });
  }

  setOffHook(isOffHook: boolean): Promise<void> {
    return this.sendToDevice({ OFF_HOOK: isOffHook });
  }

  async signalIncomingCall(onAccept: HeadsetObserver, onReject: HeadsetObserver): Promise<void> {
    callLogger.info('🎧 HeadsetManager: Signal Incoming Call to Headset');
    this.subscribe('HOOK_SWITCH', onAccept);
    this.subscribe('DROP', onReject);
    await this.setRingingState(true);
  }

  /** A headset that is told to be on hook after its user has accepted would hang up. */
  async unsubscribeIncomingCall(
    onAccept: HeadsetObserver,
    onReject: HeadsetObserver,
    isAccepted: boolean,
  ): Promise<void> {
    callLogger.info('🎧 HeadsetManager: Unsubscribe Callback for incoming Call');
    this.unsubscribe('HOOK_SWITCH', onAccept);
    this.unsubscribe('DROP', onReject);
    await this.sendToDevice({ RINGER: false, RING: false, OFF_HOOK: isAccepted });
  }

  async signalEstablishedCall(onTerminate: HeadsetObserver): Promise<void> {
    callLogger.info('🎧 HeadsetManager: Signal Established Call to Headset');
    await this.setOffHook(true);
    callLogger.info('🎧finished sending offHook Event');
    this.subscribe('HOOK_SWITCH', onTerminate);
  }

  async unsubscribeEstablishedCall(onTerminate: HeadsetObserver): Promise<void> {
    callLogger.info('🎧 HeadsetManager: Unsubscribe Established Call from Headset');
    this.unsubscribe('HOOK_SWITCH', onTerminate);
    this.#hasRetriggered = false;
    await this.sendToDevice({ RINGER: false, RING: false, OFF_HOOK: false });
  }

  async removeCallbacksAndCleanup(
    onAccept: HeadsetObserver,
    onReject: HeadsetObserver,
    onTerminate: HeadsetObserver,
  ): Promise<void> {
    callLogger.info('🎧 HeadsetManager: Shutting down headset session...');
    this.unsubscribe('HOOK_SWITCH', onAccept);
    this.unsubscribe('DROP', onReject);
    this.#claim.abort();
    // Both are queued at once, or the close could come after the next call has opened the device.
    await Promise.all([this.unsubscribeEstablishedCall(onTerminate), this.#inTurn(() => this.#close())]);
  }

  #takeLock(signal: AbortSignal): Promise<void> {
    return new Promise((resolve, reject) => {
      navigator.locks
        .request(LOCK, { signal }, () => {
          resolve();
          return new Promise<void>((release) => {
            this.#releaseLock = release;
          });
        })
        .catch(reject);
    });
  }

  async #close(): Promise<void> {
    const device = this.#device;
    this.#device = null;
    this.#layout = null;
    device?.removeEventListener('inputreport', this.#handleReport);
    try {
      await device?.close();
    } catch (error) {
      callLogger.warn('🎧error closing device ', error);
    }
    this.#releaseLock();
  }

  readonly #handleReport = ({ reportId, data }: HIDInputReportEvent): void => {
    for (const [input, bit] of this.#layout?.inputs ?? []) {
      if (bit.reportId !== reportId || bit.bitOffset >= data.byteLength * 8) continue;
      const isSet = ((data.getUint8(bit.bitOffset >> 3) >> (bit.bitOffset & 7)) & 1) === 1;
      if (bit.controlType === HidControlType.ReTriggerControl) {
        // It springs back by itself: taking that for a hang-up would end the call it has just answered.
        if (this.#hasRetriggered) {
          callLogger.info('🎧 RTC event already received, skipping RTC event');
          return;
        }
        this.#hasRetriggered = isSet;
      }
      callLogger.info(`🎧 Input report: usage=${input}, isSet=${isSet}, controlType=${bit.controlType}`);
      for (const observer of [...this.#observers[input]]) observer(isSet, bit.controlType);
    }
  };

  /** A report carries all its outputs, so each is sent with the state of every one of them. */
  async #writeOutputs(changed: HeadsetOutput[]): Promise<void> {
    const device = this.#device;
    const layout = this.#layout;
    if (!device || !layout) return;
    const reportIds = new Set(changed.flatMap((output) => layout.outputs.get(output)?.reportId ?? []));
    for (const reportId of reportIds) {
      const report = new Uint8Array(layout.outputByteLengths.get(reportId) ?? 0);
      for (const output of this.#activeOutputs) {
        const bit = layout.outputs.get(output);
        if (bit?.reportId === reportId) report[bit.bitOffset >> 3]! |= 1 << (bit.bitOffset & 7);
      }
      try {
        await device.sendReport(reportId, report);
      } catch (error) {
        callLogger.warn('🎧 HeadsetManager: Could not send report to Headset', error);
      }
    }
  }
}

/** One call follows the other, so all of them share it. */
export const headsetManager = new HeadsetManager();
