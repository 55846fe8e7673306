import {
  CipherContext,
  HashAlgorithm,
  type MediaStreamTrack,
  NamedCurveAlgorithm,
  type RtpPacket as ReceivedPacket,
  RTCPeerConnection,
  RTCRtpCodecParameters,
  SignatureAlgorithm,
} from 'werift';

export const OPUS = new RTCRtpCodecParameters({
  mimeType: 'audio/opus',
  clockRate: 48_000,
  channels: 2,
  payloadType: 111,
  parameters: 'minptime=10;useinbandfec=1',
});
const KEYPAD = new RTCRtpCodecParameters({
  mimeType: 'audio/telephone-event',
  clockRate: 48_000,
  channels: 1,
  payloadType: 110,
  parameters: '0-16',
});

const createKeys = () =>
  CipherContext.createSelfSignedCertificateWithKey(
    { signature: SignatureAlgorithm.ecdsa_3, hash: HashAlgorithm.sha256_4 },
    NamedCurveAlgorithm.secp256r1_23,
  );
type Keys = Awaited<ReturnType<typeof createKeys>>;

interface ConnectionEvents {
  onPacket(packet: ReceivedPacket): void;
  onLost(): void;
}

/** Audio between the service and a browser on this machine. */
export function createConnection({ onPacket, onLost }: ConnectionEvents, keys?: Keys): RTCPeerConnection {
  const connection = new RTCPeerConnection({
    codecs: { audio: [OPUS, KEYPAD], video: [] },
    iceServers: [],
    bundlePolicy: 'max-bundle',
    iceUseIpv4: false,
    iceUseIpv6: false,
    iceAdditionalHostAddresses: ['127.0.0.1'],
    iceInterfaceAddresses: { udp4: '127.0.0.1' },
    dtls: { keys },
  });
  connection.connectionStateChange.subscribe((state) => {
    if (['closed', 'disconnected', 'failed'].includes(state)) onLost();
  });
  const seen = new Set<MediaStreamTrack>();
  connection.onTrack.subscribe((track) => {
    // Every new negotiation announces the same track again.
    if (seen.has(track)) return;
    seen.add(track);
    track.onReceiveRtp.subscribe(onPacket);
  });
  return connection;
}

/** To the browser this is another far end of the same call, which it knows by the certificate. */
export const createFreshConnection = async (events: ConnectionEvents): Promise<RTCPeerConnection> =>
  createConnection(events, await createKeys());

/** The offer, or the answer to the one that came, with its network address. */
export async function describe(connection: RTCPeerConnection): Promise<string> {
  for (const { connection: ice } of connection.iceTransports) {
    // Left alone, the library asks a public server for further addresses and waits for seconds where none answers.
    ice.stunServer = undefined;
  }
  await connection.setLocalDescription();
  return connection.localDescription!.sdp;
}
