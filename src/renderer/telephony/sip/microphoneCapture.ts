import type { Web } from 'sip.js';
import { stopStream } from '../audio/devices';

/** The media options of one call as the SIP library hands them through to `provideMicrophone`. */
export interface CallMediaOptions extends Web.SessionDescriptionHandlerOptions {
  /** Opened beforehand, so that a microphone that can't be opened doesn't end the call inside the library. */
  microphone?: MediaStream;
}

/** Opens the microphone without letting anybody hear it yet; the call's microphone gate decides that. */
export async function captureMicrophone(constraints: MediaStreamConstraints): Promise<MediaStream> {
  const stream = await navigator.mediaDevices.getUserMedia(constraints);
  for (const track of stream.getAudioTracks()) track.enabled = false;
  return stream;
}

export const provideMicrophone: Web.MediaStreamFactory = async (constraints, handler, options) => {
  const { microphone } = (options ?? {}) as CallMediaOptions;
  const stream = microphone ?? (await captureMicrophone(constraints));
  if (handler.peerConnection) return stream;
  stopStream(stream);
  throw new Error('The call ended while the microphone was being opened.');
};
