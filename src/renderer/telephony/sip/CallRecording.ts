/*
 * Starts and stops a call's recording through its session and keeps the state that results. Both
 * ways lead through one private request method, which holds the lock and turns failures into a
 * CallError with a matching code.
 */
import { callLogger } from '@/renderer/core/logging';
import { CallError, CallErrorCode, RecordingState } from '../vocabulary';
import type { ZelCallSession } from './ZelCallSession';

/** The recording of one call. Only one request runs at a time, or a second recording could never be stopped. */
export class CallRecording {
  state: RecordingState = RecordingState.NoRecording;
  #recordingId: string | undefined;
  #isRequestRunning = false;

  constructor(
    private readonly callSession: Pick<ZelCallSession, 'sessionId' | 'startRecording' | 'stopRecording'>,
  ) {}

  async start(): Promise<void> {
    if (this.state === RecordingState.Recording) return;
    await this.#request('start', CallErrorCode.RECORDING_START_FAILED, async () => {
      // The state follows only once the id is there, so a failed start leaves it as it was and can
      // be tried again.
      this.#recordingId = await this.callSession.startRecording();
      this.state = RecordingState.Recording;
      callLogger.info(`Recording started with id ${this.#recordingId}`);
    });
  }

  async stop(): Promise<void> {
    const recordingId = this.#recordingId;
    if (this.state !== RecordingState.Recording || !recordingId) return;
    await this.#request('stop', CallErrorCode.RECORDING_STOP_FAILED, async () => {
      await this.callSession.stopRecording(recordingId);
      this.state = RecordingState.StoppedRecording;
    });
  }

  async #request(name: 'start' | 'stop', code: CallErrorCode, work: () => Promise<void>): Promise<void> {
    // A call during a running request resolves without doing anything; only the state tells what
    // happened.
    if (this.#isRequestRunning) return;
    this.#isRequestRunning = true;
    try {
      await work();
    } catch (error) {
      callLogger.error(`Could not ${name} recording for call ${this.callSession.sessionId}`, error);
      throw new CallError(code, `Could not ${name} recording`, error);
    } finally {
      // Released after a failure too, or no later request would run.
      this.#isRequestRunning = false;
    }
  }
}
