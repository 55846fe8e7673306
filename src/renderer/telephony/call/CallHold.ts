import pLimit from 'p-limit';
import { callLogger } from '@/renderer/core/logging';
import type { MicrophoneGate } from '../audio/MicrophoneGate';
import { CallError, CallErrorCode } from '../vocabulary';
import type { CallSession } from './CallSession';

/** Keeps the far side waiting. What the user asks for shows at once and is taken back when the PBX refuses. */
export class CallHold {
  readonly #callSession: Pick<CallSession, 'options' | 'hold' | 'unhold'>;
  readonly #microphone: MicrophoneGate;
  readonly #onChange: () => void;
  #isHolding = false;
  /** One after the other, or the PBX may end up with what the user wanted before. */
  readonly #inTurn = pLimit(1);

  constructor(
    callSession: Pick<CallSession, 'options' | 'hold' | 'unhold'>,
    microphone: MicrophoneGate,
    onChange: () => void,
  ) {
    this.#callSession = callSession;
    this.#microphone = microphone;
    this.#onChange = onChange;
  }

  get isHolding(): boolean {
    return this.#isHolding;
  }

  async start(): Promise<void> {
    if (this.#isHolding) return;
    this.#microphone.update({ isHeld: true });
    this.#show(true);
    try {
      await this.#inTurn(this.#callSession.hold);
    } catch (error) {
      callLogger.error(`Could not hold call ${this.#callSession.options.id}`, error);
      if (this.#isHolding) {
        // The user didn't want to be heard, so the microphone stays off until they turn it on.
        this.#microphone.update({ isHeld: false, isMuted: true });
        this.#show(false);
      }
      throw new CallError(CallErrorCode.HOLD_FAILED, 'Could not hold call', error);
    }
  }

  async stop(): Promise<void> {
    if (!this.#isHolding) return;
    this.#show(false);
    try {
      await this.#inTurn(this.#callSession.unhold);
    } catch (error) {
      callLogger.error(`Could not unhold call ${this.#callSession.options.id}`, error);
      if (!this.#isHolding) this.#show(true);
      throw new CallError(CallErrorCode.UNHOLD_FAILED, 'Could not unhold call', error);
    }
    if (!this.#isHolding) this.forget();
  }

  /** The PBX has ended the hold by itself, as with a transfer. */
  forget(): void {
    this.#isHolding = false;
    this.#microphone.update({ isHeld: false });
  }

  #show(isHolding: boolean): void {
    this.#isHolding = isHolding;
    this.#onChange();
  }
}
