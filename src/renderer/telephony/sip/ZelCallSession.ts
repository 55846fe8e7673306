import pLimit from 'p-limit';
import { Invitation, SessionState } from 'sip.js';
import { callLogger } from '@/renderer/core/logging';
import { stopStream } from '../audio/devices';
import type { CallDetails } from '../call/CallDetails';
import type { CallSession } from '../call/CallSession';
import type { AudioCaptureConstraints } from '../contracts';
import { hangUp, hangUpWhenConnected, isInOutage } from './endSession';
import { type CallMediaOptions, captureMicrophone } from './microphoneCapture';
import { createSessionIdHeader, type SipSession } from './sipHeaders';
import type { TransferCapabilities } from './transferCapabilities';
import { zelCallApi } from './zelCallApi';

interface ZelCallDetails extends CallDetails, TransferCapabilities {
  /** Id of the app extension that the call runs over. */
  extensionId: string | null;
}

/** One call's two ways to the PBX: its SIP session, and REST for what the PBX does on its own side. */
export class ZelCallSession implements CallSession {
  sipSession: SipSession | null = null;
  /** Everything typed on the dial pad during this call. */
  dtmf = '';
  readonly #dtmfInTurn = pLimit(1);
  aiProcessingPaused = false;
  #recordingId = '';
  #media: Promise<CallMediaOptions> | undefined;
  #earlyMedia: Promise<void> | undefined;

  constructor(readonly options: ZelCallDetails) {}

  get sessionId(): string {
    return this.options.inboxEventIdentifier.docId;
  }

  get sipCallId(): string | null {
    return this.sipSession?.request.callId ?? null;
  }

  /** Prepares the audio while the call rings, so that accepting it only has to open the microphone's gate. */
  async sendEarlyMedia(constraints: AudioCaptureConstraints): Promise<void> {
    const invitation = this.#getInvitation('sendEarlyMedia');
    callLogger.info(`Sending 183 Session Progress with SDP for call ${this.sessionId}`);
    this.#earlyMedia = this.#openMedia(constraints).then(async (media) => {
      if (invitation.state !== SessionState.Initial) return;
      await invitation.progress({
        statusCode: 183,
        rel100: true,
        sessionDescriptionHandlerOptions: media,
      });
    });
    await this.#earlyMedia;
  }

  async accept(constraints: AudioCaptureConstraints): Promise<void> {
    const invitation = this.#getInvitation('accept');
    // Two answers at once would fight over one description.
    await this.#earlyMedia?.catch(() => {});
    const media = await this.#openMedia(constraints);
    await invitation.accept({ sessionDescriptionHandlerOptions: media });
  }

  /** Without a socket this and `hangup` send nothing; `shutdown` then does once it is back. */
  async reject(statusCode = 603): Promise<void> {
    const invitation = this.#getInvitation('reject');
    if (isInOutage(invitation)) return;
    await invitation.reject({
      statusCode,
      extraHeaders: [createSessionIdHeader(this.sessionId)],
    });
  }

  async hangup(): Promise<void> {
    const session = this.#getSession('hangup');
    if (!isInOutage(session)) await hangUp(session);
  }

  shutdown(): void {
    const session = this.sipSession;
    this.sipSession = null;
    // The microphone may still be opening, or have opened for a call that was never answered.
    this.#media?.then(({ microphone }) => stopStream(microphone)).catch(() => {});
    if (!session) return;
    // Not awaited: the call is over for the user before the PBX has answered the BYE.
    hangUpWhenConnected(session)
      .finally(() => session.dispose())
      .catch((error: unknown) => callLogger.warn(`Could not end the SIP session ${this.sessionId}`, error));
  }

  hold = () => zelCallApi.setHold(this.sessionId, true);
  unhold = () => zelCallApi.setHold(this.sessionId, false);

  async startRecording(): Promise<void> {
    this.#recordingId = await zelCallApi.startRecording(this.sessionId);
    callLogger.info(`Recording started with id ${this.#recordingId}`);
  }

  async stopRecording(): Promise<void> {
    await zelCallApi.stopRecording(this.sessionId, this.#recordingId);
  }

  /** Takes everything typed so far and sends its last character, never before the one typed earlier. */
  async sendDTMF(digits: string): Promise<void> {
    const previous = this.dtmf;
    this.dtmf = digits;
    try {
      await this.#dtmfInTurn(() => zelCallApi.sendDtmf(this.sessionId, digits.slice(-1)));
    } catch (error) {
      if (this.dtmf === digits) this.dtmf = previous;
      throw error;
    }
  }

  /** There is no way back from the pause. */
  async toggleAiProcessing(): Promise<void> {
    if (this.aiProcessingPaused) return;
    await zelCallApi.cancelTranscription(this.sessionId);
    this.aiProcessingPaused = true;
  }

  /** Opens the microphone once per call; later changes of the device replace its track. */
  #openMedia(constraints: AudioCaptureConstraints): Promise<CallMediaOptions> {
    this.#media ??= captureMicrophone(constraints).then(
      (microphone) => ({ constraints, microphone }),
      (error: unknown) => {
        this.#media = undefined;
        throw error;
      },
    );
    return this.#media;
  }

  #getSession(operation: string): SipSession {
    if (this.sipSession) return this.sipSession;
    throw new Error(`${operation} called with invalid sessionId ${this.sessionId}. no session found.`);
  }

  #getInvitation(operation: string): Invitation {
    const session = this.#getSession(operation);
    if (session instanceof Invitation) return session;
    throw new Error(`${operation} called with sessionId ${this.sessionId}. session is not an Invitation.`);
  }
}
