import { callLogger } from '@/renderer/core/logging';
import { CallError, CallErrorCode, RecordingState } from '../vocabulary';
import type { CallSession } from './CallSession';

/** The recording of one call. It shows the user's wish at once and goes back when the service refuses. */
export class CallRecording {
  readonly #callSession: Pick<CallSession, 'options' | 'startRecording' | 'stopRecording'>;
  readonly #onChange: () => void;
  state: RecordingState = RecordingState.NoRecording;
  #isChanging = false;

  constructor(
    callSession: Pick<CallSession, 'options' | 'startRecording' | 'stopRecording'>,
    onChange: () => void,
  ) {
    this.#callSession = callSession;
    this.#onChange = onChange;
  }

  async start(userId: string, hasZelPbx: boolean): Promise<void> {
    if (this.state === RecordingState.Recording) return;
    await this.#change(RecordingState.Recording, 'start', CallErrorCode.RECORDING_START_FAILED, () =>
      this.#callSession.startRecording(userId, hasZelPbx),
    );
  }

  async stop(hasZelPbx: boolean): Promise<void> {
    if (this.state !== RecordingState.Recording) return;
    await this.#change(RecordingState.StoppedRecording, 'stop', CallErrorCode.RECORDING_STOP_FAILED, () =>
      this.#callSession.stopRecording(hasZelPbx),
    );
  }

  /** One request at a time, or a second recording begins that nobody can stop. */
  async #change(
    next: RecordingState,
    name: string,
    code: CallErrorCode,
    request: () => Promise<void>,
  ): Promise<void> {
    if (this.#isChanging) return;
    this.#isChanging = true;
    const previous = this.state;
    // It goes on until the service has stopped it, and so does the time it shows.
    if (next === RecordingState.Recording) this.#setState(next);
    try {
      await request();
      this.#setState(next);
    } catch (error) {
      callLogger.error(`Could not ${name} recording for call ${this.#callSession.options.id}`, error);
      this.#setState(previous);
      throw new CallError(code, `Could not ${name} recording`, error);
    } finally {
      this.#isChanging = false;
    }
  }

  #setState(state: RecordingState): void {
    this.state = state;
    this.#onChange();
  }
}
