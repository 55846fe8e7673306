import {
  type BodyAndContentType,
  type SessionDescriptionHandlerFactory,
  type SessionDescriptionHandlerModifier,
  Web,
} from 'sip.js';
import { wait, within } from '@/renderer/core/waiting';
import { logPeerConnection } from '../call/logPeerConnection';
import { provideMicrophone } from './microphoneCapture';

const ICE_GATHERING_TIMEOUT_MS = 500;
/** The host candidates for UDP arrive in one burst. What follows later is TCP, which no call needs. */
const CANDIDATE_BURST_MS = 20;

const CONFIGURATION = {
  iceGatheringTimeout: ICE_GATHERING_TIMEOUT_MS,
  // Without an empty list the library asks a public STUN server and waits for it.
  peerConnectionConfiguration: { iceServers: [] },
};

/** The audio connection of one call. */
class CallMediaHandler extends Web.SessionDescriptionHandler {
  override getDescription(
    options?: Web.SessionDescriptionHandlerOptions,
    modifiers?: SessionDescriptionHandlerModifier[],
  ): Promise<BodyAndContentType> {
    const connection = this.peerConnection;
    const isFirstOffer = connection?.signalingState === 'stable' && !connection.localDescription;
    return isFirstOffer ? this.#offer(connection, options) : super.getDescription(options, modifiers);
  }

  /** The microphone, which takes longest, is asked for first; ICE gathering runs while it opens. */
  async #offer(
    connection: RTCPeerConnection,
    options?: Web.SessionDescriptionHandlerOptions,
  ): Promise<BodyAndContentType> {
    await Promise.all([this.getLocalMediaStream(options), gatherCandidates(connection)]);
    return { body: connection.localDescription?.sdp ?? '', contentType: 'application/sdp' };
  }
}

async function gatherCandidates(connection: RTCPeerConnection): Promise<void> {
  connection.addTransceiver('audio');
  const gathered = within(ICE_GATHERING_TIMEOUT_MS, gatherFirstCandidates(connection), () => {});
  await Promise.all([connection.setLocalDescription(), gathered]);
}

async function gatherFirstCandidates(connection: RTCPeerConnection): Promise<void> {
  await new Promise((resolve) => connection.addEventListener('icecandidate', resolve, { once: true }));
  await wait(CANDIDATE_BURST_MS);
}

export const createMediaHandler: SessionDescriptionHandlerFactory = ({ userAgent }) => {
  const logger = userAgent.getLogger('sip.SessionDescriptionHandler');
  const handler = new CallMediaHandler(logger, provideMicrophone, CONFIGURATION);
  if (handler.peerConnection) logPeerConnection(handler.peerConnection);
  return handler;
};
