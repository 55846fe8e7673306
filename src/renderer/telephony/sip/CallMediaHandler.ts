import {
  type BodyAndContentType,
  type SessionDescriptionHandlerFactory,
  type SessionDescriptionHandlerModifier,
  Web,
} from 'sip.js';
import { isMicrophoneGranted } from '@/renderer/core/platform/browserPermissions';
import { wait, within } from '@/renderer/core/waiting';
import { logPeerConnection } from '../call/logPeerConnection';
import { provideMicrophone } from './microphoneCapture';

const ICE_GATHERING_TIMEOUT_MS = 500;
/** The host candidates for UDP arrive in one burst. Those for TCP, which no call needs, come later, or first. */
const CANDIDATE_BURST_MS = 20;

/** It calls a permission for once granted, too, but then gives all host candidates only while the microphone runs. */
const IS_FIREFOX = navigator.userAgent.includes('Firefox');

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

  /**
   * The microphone, which takes longest, is asked for first; ICE gathering runs while it opens. Where the user still
   * has to allow it, gathering waits, as browsers give all host candidates only to a page that may use the microphone.
   */
  async #offer(
    connection: RTCPeerConnection,
    options?: Web.SessionDescriptionHandlerOptions,
  ): Promise<BodyAndContentType> {
    const microphone = this.getLocalMediaStream(options);
    const gathering = isMicrophoneGranted().then(async (isGranted) => {
      if (!isGranted || IS_FIREFOX) await microphone;
      await gatherCandidates(connection);
    });
    await Promise.all([microphone, gathering]);
    return { body: connection.localDescription?.sdp ?? '', contentType: 'application/sdp' };
  }
}

async function gatherCandidates(connection: RTCPeerConnection): Promise<void> {
  if (connection.getTransceivers().length === 0) connection.addTransceiver('audio');
  const gathered = within(ICE_GATHERING_TIMEOUT_MS, gatherFirstCandidates(connection), () => {});
  await Promise.all([connection.setLocalDescription(), gathered]);
}

async function gatherFirstCandidates(connection: RTCPeerConnection): Promise<void> {
  await new Promise<void>((resolve) =>
    connection.addEventListener('icecandidate', ({ candidate }) => {
      if (candidate?.protocol !== 'tcp') resolve();
    }),
  );
  await wait(CANDIDATE_BURST_MS);
}

export const createMediaHandler: SessionDescriptionHandlerFactory = ({ userAgent }) => {
  const logger = userAgent.getLogger('sip.SessionDescriptionHandler');
  const handler = new CallMediaHandler(logger, provideMicrophone, CONFIGURATION);
  if (handler.peerConnection) logPeerConnection(handler.peerConnection);
  return handler;
};
