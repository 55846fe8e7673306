import pLimit from 'p-limit';
import { callLogger } from '@/renderer/core/logging';
import { within } from '@/renderer/core/waiting';
import type { MicrophoneGate } from '../audio/MicrophoneGate';
import { CallError, CallErrorCode } from '../vocabulary';
import type { CallSession } from './CallSession';

/** A PBX that doesn't answer mustn't keep the next request waiting. */
const ANSWER_LIMIT_MS = 10_000;

/** Keeps the far side waiting. What the user asks for shows at once, and what the PBX has accepted once it settles. */
export class CallHold {
  readonly #callSession: Pick<CallSession, 'options' | 'hold' | 'unhold'>;
  readonly #microphone: MicrophoneGate;
  readonly #onChange: () => void;
  #isHolding = false;
  #isHeldByPbx = false;
  /** One after the other, or the PBX may end up with what the user wanted before. */
  readonly #inTurn = pLimit(1);
  #latestRequest: Promise<void> | undefined;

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
    await this.#request(true);
  }

  async stop(): Promise<void> {
    if (this.#isHolding) await this.#request(false);
  }

  /** The PBX has ended the hold by itself, as with a transfer. */
  forget(): void {
    this.#isHeldByPbx = false;
    this.#isHolding = false;
    this.#microphone.update({ isHeld: false });
  }

  async #request(isHolding: boolean): Promise<void> {
    const { options, hold, unhold } = this.#callSession;
    const request = this.#inTurn(() =>
      within(ANSWER_LIMIT_MS, isHolding ? hold() : unhold(), () => {
        // It may take effect all the same. Shown as held, nobody is heard unawares, and "Unhold" settles it.
        this.#isHeldByPbx = true;
        throw new Error('The PBX has not answered in time');
      }),
    );
    this.#latestRequest = request;
    this.#show(isHolding);
    try {
      await request;
      this.#isHeldByPbx = isHolding;
    } catch (error) {
      const name = isHolding ? 'hold' : 'unhold';
      callLogger.error(`Could not ${name} call ${options.id}`, error);
      const code = isHolding ? CallErrorCode.HOLD_FAILED : CallErrorCode.UNHOLD_FAILED;
      throw new CallError(code, `Could not ${name} call`, error);
    } finally {
      if (this.#latestRequest === request) this.#settle(isHolding);
    }
  }

  #settle(wasWanted: boolean): void {
    const isHeld = this.#isHeldByPbx;
    // Who wanted a hold didn't want to be heard, so after a refusal the microphone stays off until they turn it on.
    this.#microphone.update(wasWanted && !isHeld ? { isHeld, isMuted: true } : { isHeld });
    this.#show(isHeld);
  }

  #show(isHolding: boolean): void {
    this.#isHolding = isHolding;
    this.#onChange();
  }
}
