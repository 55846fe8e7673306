/*
 * Builds and tears down the audio connection of one call: it leases a device id, captures the
 * microphone, optionally runs it through noise suppression, and negotiates a peer connection with
 * the media server. connect() races that work against a timeout and against closing, and closes
 * everything itself when it fails. Closing can come at any await, so the abort signal is shared
 * state: steps that obtain something after an await check it and release what the teardown could
 * not have seen. The device lease is given back last, after the peer was deleted.
 */
import { callLogger } from '@/renderer/core/logging';
import { within } from '@/renderer/core/waiting';
import { buildAudioConstraints, stopStream } from '../audio/devices';
import {
  createNoiseSuppression,
  type NoiseSuppression,
  swapNoiseSuppressionSource,
} from '../audio/noiseSuppression/createNoiseSuppression';
import { logPeerConnection } from '../call/logPeerConnection';
import type { AudioSettings } from '../contracts';
import { extractWebRTCStats } from '../quality/extractWebRTCStats';
import type { WebRTCStatsSnapshot } from '../quality/WebRTCStatsSnapshot';
import { captureMicrophone } from '../sip/microphoneCapture';
import { CallError, CallErrorCode, createMicrophoneError } from '../vocabulary';
import type { DeviceLease } from './DeviceLease';
import { negotiate } from './negotiate';
import { peerApi } from './peerApi';

/**
 * The texts of the timeout error and of the log in connect() name these 10 seconds too.
 */
const CONNECT_TIMEOUT_MS = 10_000;

/**
 * Started at 100 and asked at 1334.5, it gives "1234.50ms".
 */
const elapsedSince = (startedAt: number) => `${(performance.now() - startedAt).toFixed(2)}ms`;
const audioError = (message: string) => new CallError(CallErrorCode.AUDIO_CREATION_ERROR, message);

/** The audio connection of one call with the media server. The microphone starts silent. */
export class WebRTCSession {
  /** Called when a connection that was up has failed for good. */
  onLost: (() => void) | undefined;
  readonly #settings: AudioSettings;
  readonly #device: DeviceLease;
  #microphoneId: string;
  #connection: RTCPeerConnection | undefined;
  #inputStream: MediaStream | undefined;
  #outputStream: MediaStream | undefined;
  #noiseSuppression: NoiseSuppression | undefined;
  readonly #closing = new AbortController();
  #closed: Promise<void> | undefined;

  constructor(settings: AudioSettings, microphoneId: string, device: DeviceLease) {
    this.#settings = settings;
    this.#device = device;
    this.#microphoneId = microphoneId;
  }

  getInputStream(): MediaStream | undefined {
    return this.#inputStream;
  }

  getOutputStream(): MediaStream | undefined {
    return this.#outputStream;
  }

  async connect(targetCallId?: string): Promise<void> {
    const startedAt = performance.now();
    // Lets a hang-up end a pending connect() at once. The race below also handles a rejection that
    // comes after success, so a normal close raises no unhandled rejection.
    const closed = new Promise<never>((_, reject) => {
      this.#closing.signal.addEventListener('abort', () => reject(audioError('The connection was closed')));
    });
    try {
      await within(CONNECT_TIMEOUT_MS, Promise.race([this.#establish(targetCallId), closed]), () => {
        throw audioError('Timeout: Could not build a web-rtc connection in 10s.');
      });
      callLogger.info(`web-rtc connection established in ${elapsedSince(startedAt)}`);
    } catch (error) {
      callLogger.error('Could not build a web-rtc connection in 10s.', error);
      // Not awaited, so the caller gets the error without waiting for the peer to be deleted.
      void this.closeConnection();
      if (error instanceof CallError) throw error;
      throw new CallError(CallErrorCode.AUDIO_CREATION_ERROR, 'Failed to create audio', error);
    }
  }

  /** When the last microphone was unplugged, the choice is only noted. */
  async changeMicrophone(deviceId: string): Promise<void> {
    // Noted before any await, so that a connection set up later uses it and a slower, earlier
    // change can tell that it is outdated.
    this.#microphoneId = deviceId;
    const previous = this.#inputStream;
    if (!previous || !deviceId) return;
    const stream = await this.#captureMicrophone();
    const [track] = stream.getAudioTracks();
    const [previousTrack] = previous.getAudioTracks();
    // With two quick changes, A then B, the stream of A arrives when the id is already B and is
    // stopped here. The same goes for a stream whose predecessor was replaced meanwhile.
    if (!track || this.#inputStream !== previous || this.#microphoneId !== deviceId) {
      stopStream(stream);
      return;
    }
    if (this.#noiseSuppression) {
      // The peer connection sends the output track of the noise suppression, which stays the same;
      // only what feeds it changes.
      this.#noiseSuppression.source = swapNoiseSuppressionSource(this.#noiseSuppression, stream);
    } else {
      const sender = this.#connection?.getSenders().find((candidate) => candidate.track === previousTrack);
      // Swaps the track without a new negotiation. The old stream is stopped only afterwards, so
      // the sender isn't left with an ended track.
      await sender?.replaceTrack(track);
    }
    this.#inputStream = stream;
    stopStream(previous);
    // The call may have ended while the track was being replaced.
    if (this.#closing.signal.aborted) stopStream(stream);
    callLogger.info(`Successfully changed microphone from: ${previousTrack?.label} to: ${track.label}`);
  }

  async getStats(): Promise<WebRTCStatsSnapshot | null> {
    try {
      // Null before the connection exists as well as after a failure, so callers need no catch.
      return this.#connection ? extractWebRTCStats(await this.#connection.getStats()) : null;
    } catch (error) {
      callLogger.warn('Could not generate web-rtc stats', error);
      return null;
    }
  }

  closeConnection(): Promise<void> {
    // Later calls get the promise of the first teardown, so it runs once however often it is asked
    // for.
    this.#closed ??= this.#close();
    return this.#closed;
  }

  async #close(): Promise<void> {
    callLogger.info('Closing web-rtc connection..');
    // Comes first: it rejects a pending connect() and tells the steps still under way to release
    // what they obtain.
    this.#closing.abort();
    stopStream(this.#inputStream);
    stopStream(this.#outputStream);
    this.#connection?.close();
    await this.#noiseSuppression?.context
      .close()
      .catch((error) => callLogger.warn('Could not close denoise context', error));
    // The lease counts this request, so release() frees the saved id only once the deletion has
    // settled. Otherwise it could hit the peer of the next call with that id. A failure is only
    // logged, so the release is still reached.
    await this.#device
      .holdDuring(peerApi.deletePeer)
      .catch((error) => callLogger.warn('Could not delete peer', error));
    this.#device.release();
    callLogger.info('Closed web-rtc connection.');
  }

  async #establish(targetCallId?: string): Promise<void> {
    // Must precede the negotiation, because it may change the device id.
    await this.#device.acquire();
    const connection = await this.#initializeConnection();
    // Listens before the negotiation starts, so that no state change is missed.
    const connected = this.#waitForConnection(connection);
    // A failure is only logged here; connect() then ends by the failed state or the timeout.
    negotiate(connection, this.#device, targetCallId).catch((error) =>
      callLogger.error('Could not negotiate call', error),
    );
    await connected;
    // Added only now, so a failure during set-up rejects connect() and doesn't reach onLost.
    // Closing the connection locally fires no such event.
    connection.addEventListener('connectionstatechange', () => {
      if (connection.connectionState === 'failed') this.onLost?.();
    });
  }

  async #initializeConnection(): Promise<RTCPeerConnection> {
    callLogger.info('Initializing web-rtc connection..');
    const startedAt = performance.now();
    const stream = await this.#captureMicrophone();
    callLogger.info(`Got microphone stream in ${elapsedSince(startedAt)}`);
    // Stored before the next await, so that closing during the noise suppression set-up can stop
    // it.
    this.#inputStream = stream;
    const track = await this.#chooseTrack(stream);
    // Whoever hung up meanwhile has closed only what was there by then.
    if (this.#closing.signal.aborted) {
      stopStream(stream);
      throw audioError('The connection was closed');
    }
    if (!track) {
      throw new CallError(
        CallErrorCode.MICROPHONE_ERROR,
        `Could not find a track for microphone "${this.#microphoneId}"!`,
      );
    }
    // Nothing is awaited between the check above and the assignment below, so closing can't slip
    // in between.
    const connection = new RTCPeerConnection({
      iceServers: this.#settings.iceServers,
      iceTransportPolicy: 'all',
    });
    this.#connection = connection;
    logPeerConnection(connection);
    connection.addEventListener('track', ({ track: remoteTrack, streams }) => {
      // A remote track may come without a stream and then gets one of its own.
      this.#outputStream = streams[0] ?? new MediaStream([remoteTrack]);
    });
    prioritise(connection.addTrack(track));
    return connection;
  }

  #captureMicrophone(): Promise<MediaStream> {
    // These are the switches for the capture itself; aiNoiseSuppression is separate and handled in
    // #chooseTrack.
    const { noiseSuppression, echoCancellation, autoGainControl } = this.#settings.noiseSuppression;
    const switches = { noiseSuppression, echoCancellation, autoGainControl };
    return captureMicrophone(buildAudioConstraints(this.#microphoneId, switches)).catch((error) => {
      if (error instanceof DOMException && error.name === 'NotFoundError') {
        throw new CallError(CallErrorCode.MICROPHONE_NOT_FOUND, error.message, error);
      }
      throw createMicrophoneError(error);
    });
  }

  async #chooseTrack(stream: MediaStream): Promise<MediaStreamTrack | undefined> {
    if (this.#settings.noiseSuppression.aiNoiseSuppression) {
      callLogger.info('Enabling noise suppression');
      try {
        const noiseSuppression = await createNoiseSuppression(stream);
        this.#noiseSuppression = noiseSuppression;
        // If closing came first, #close found no context to close, so it is done here. If it comes
        // later, #close does it.
        if (this.#closing.signal.aborted) await noiseSuppression.context.close();
        return noiseSuppression.stream.getAudioTracks()[0];
      } catch (error) {
        callLogger.warn('Could not enable noise suppression', error);
      }
    }
    // Also the way out when noise suppression fails: the call goes on with the plain microphone.
    return stream.getAudioTracks()[0];
  }

  #waitForConnection(connection: RTCPeerConnection): Promise<void> {
    return new Promise((resolve, reject) => {
      connection.addEventListener('connectionstatechange', () => {
        if (connection.connectionState === 'failed') reject(audioError('Failed to create audio conneciton'));
        // Passing states such as "connecting" or "disconnected" decide nothing; the timeout limits
        // the wait.
        if (connection.connectionState !== 'connected') return;
        if (this.#outputStream) resolve();
        else reject(audioError('Missing input or output stream'));
      });
    });
  }
}

function prioritise(sender: RTCRtpSender): void {
  // setParameters accepts only the object that getParameters returned, so that one is changed in
  // place.
  const parameters = sender.getParameters();
  for (const encoding of parameters.encodings) {
    encoding.priority = 'high';
    encoding.networkPriority = 'high';
  }
  sender
    .setParameters(parameters)
    .catch((error) => callLogger.debug('Could not prioritise the audio', error));
}
