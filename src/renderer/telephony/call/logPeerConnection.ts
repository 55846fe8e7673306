/*
 * Attaches listeners to a peer connection that only write to the call log and change nothing on
 * it. State changes go out as info, candidates and tracks as debug, and candidate errors as
 * warnings.
 */
import { callLogger } from '@/renderer/core/logging';

/** Logs the course of signalling and ICE, which is what explains a call without audio. */
export function logPeerConnection(connection: RTCPeerConnection): void {
  // The state comes as a function because it has to be read when the event fires; a plain string
  // would repeat the value from the time of registration.
  const logState = (event: string, name: string, read: () => string) =>
    connection.addEventListener(event, () => callLogger.info(`web-rtc ${name} state: ${read()}`));
  logState('signalingstatechange', 'signaling', () => connection.signalingState);
  logState('icegatheringstatechange', 'ICE gathering', () => connection.iceGatheringState);
  logState('iceconnectionstatechange', 'ICE connection', () => connection.iceConnectionState);
  logState('connectionstatechange', 'connection', () => connection.connectionState);

  connection.addEventListener('icecandidate', ({ candidate }) => {
    // A null or empty candidate marks the end of gathering and has no address to log.
    if (!candidate?.candidate) return;
    // Not the whole line, which holds the ICE username fragment.
    const { type, protocol, address, port } = candidate;
    callLogger.debug('web-rtc ICE candidate', { type, protocol, address, port });
  });
  connection.addEventListener('icecandidateerror', ({ type, address, errorCode, errorText, url, port }) =>
    callLogger.warn('web-rtc icecandidateerror', { type, address, errorCode, errorText, url, port }),
  );
  connection.addEventListener('track', ({ track }) => callLogger.debug(`web-rtc remote ${track.kind} track`));
}
