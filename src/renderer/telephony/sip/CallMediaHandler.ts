import {
  type BodyAndContentType,
  type SessionDescriptionHandlerFactory,
  type SessionDescriptionHandlerModifier,
  Web,
} from 'sip.js';
import { provideMicrophone } from './microphoneCapture';
import { within } from './within';

const ICE_GATHERING_TIMEOUT_MS = 500;
/** Within it the browser tells all the addresses that it has. What it adds later is for TCP, which no call needs. */
const ADDRESSES_PAUSE_MS = 20;

const CONFIGURATION = {
  iceGatheringTimeout: ICE_GATHERING_TIMEOUT_MS,
  // Without an empty list the library asks a public server and waits for it.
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

  /** The browser looks for its addresses while the microphone opens, which takes as long. */
  async #offer(
    connection: RTCPeerConnection,
    options?: Web.SessionDescriptionHandlerOptions,
  ): Promise<BodyAndContentType> {
    connection.addTransceiver('audio');
    const addressesFound = within(ICE_GATHERING_TIMEOUT_MS, findAddresses(connection));
    await Promise.all([connection.setLocalDescription(), addressesFound, this.getLocalMediaStream(options)]);
    return { body: connection.localDescription?.sdp ?? '', contentType: 'application/sdp' };
  }
}

const findAddresses = (connection: RTCPeerConnection): Promise<void> =>
  new Promise((resolve) => {
    connection.addEventListener('icecandidate', () => setTimeout(resolve, ADDRESSES_PAUSE_MS), {
      once: true,
    });
  });

export const createMediaHandler: SessionDescriptionHandlerFactory = ({ userAgent }) =>
  new CallMediaHandler(
    userAgent.getLogger('sip.SessionDescriptionHandler'),
    provideMicrophone,
    CONFIGURATION,
  );
