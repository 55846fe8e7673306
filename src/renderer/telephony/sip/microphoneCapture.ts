import type { Web } from 'sip.js';
import { callLogger } from '@/renderer/core/logging';
import { stopStream } from '../audio/devices';
import { createNoiseSuppression } from '../audio/noiseSuppression';
import type { NoiseSuppressionSwitches } from '../contracts';

/** The media options of one call as the SIP library hands them through to `provideMicrophone`. */
export interface CallMediaOptions extends Web.SessionDescriptionHandlerOptions {
  /** Opened beforehand, so that a microphone that can't be opened doesn't end the call inside the library. */
  microphone?: MediaStream;
}

/** Opens the microphone without letting anybody hear it yet; the call's microphone gate decides that. */
export async function captureMicrophone(constraints: MediaStreamConstraints): Promise<MediaStream> {
  const microphone = await navigator.mediaDevices.getUserMedia(constraints);
  const switches = constraints.audio as Partial<NoiseSuppressionSwitches> | undefined;
  const stream = switches?.aiNoiseSuppression ? await denoise(microphone) : microphone;
  for (const track of stream.getAudioTracks()) track.enabled = false;
  return stream;
}

/** A stream that stands in for the microphone, or the microphone itself when the suppression can't be started. */
async function denoise(microphone: MediaStream): Promise<MediaStream> {
  try {
    const { stream, context } = await createNoiseSuppression(microphone);
    // The SIP library lets go of a microphone by stopping the track it sends, and `stop()` fires no event.
    for (const track of stream.getAudioTracks()) {
      track.stop = () => {
        Reflect.deleteProperty(track, 'stop');
        track.stop();
        stopStream(microphone);
        context.close().catch((error: unknown) => callLogger.warn('Could not close denoise context', error));
      };
    }
    return stream;
  } catch (error) {
    callLogger.warn('Could not enable noise suppression', error);
    return microphone;
  }
}

export const provideMicrophone: Web.MediaStreamFactory = async (constraints, handler, options) => {
  const { microphone } = (options ?? {}) as CallMediaOptions;
  const stream = microphone ?? (await captureMicrophone(constraints));
  if (handler.peerConnection) return stream;
  stopStream(stream);
  throw new Error('The call ended while the microphone was being opened.');
};
