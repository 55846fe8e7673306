import {
  MediaStreamTrack,
  type RtpPacket as ReceivedPacket,
  RTCPeerConnection,
  RTCRtpCodecParameters,
  RtpHeader,
  RtpPacket,
} from 'werift';
import { type AudioEnd, FRAME_SAMPLES, type Frame } from './frames';
import { OpusCodec } from './OpusCodec';

const OPUS = new RTCRtpCodecParameters({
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
/** Chromium sends digits with the 8 kHz type even beside Opus. */
const KEYPAD_TYPES = [110, 126];
const KEYS = '0123456789*#ABCD';

/** Frames collected before playing, which evens out packets that arrive in bursts. */
const BUFFERED_FRAMES = 3;
const MAX_QUEUED_FRAMES = 10;

/** Browsers send audio without a pause, also while muted; a closed page says no goodbye. */
const LOST_AFTER_MS = 8000;

/** The service's end of one WebRTC connection: what the browser says can be read, what is written it hears. */
export class MediaPeer implements AudioEnd {
  onKey?: (key: string) => void;
  /** The browser has gone, as when its page was closed. */
  onLost?: () => void;

  #connection = new RTCPeerConnection({
    codecs: { audio: [OPUS, KEYPAD], video: [] },
    iceServers: [],
    bundlePolicy: 'max-bundle',
    iceUseIpv4: false,
    iceUseIpv6: false,
    iceAdditionalHostAddresses: ['127.0.0.1'],
    iceInterfaceAddresses: { udp4: '127.0.0.1' },
  });
  #codec: OpusCodec | undefined = new OpusCodec();
  #microphone = new MediaStreamTrack({ kind: 'audio' });
  #queue: Frame[] = [];
  #isPlaying = false;
  #sequenceNumber = 0;
  #timestamp = 0;
  #lastKeyTimestamp?: number;
  #lossTimer?: NodeJS.Timeout;

  constructor() {
    this.#connection.connectionStateChange.subscribe((state) => {
      if (this.#codec && ['closed', 'disconnected', 'failed'].includes(state)) this.onLost?.();
    });
    const seen = new Set<MediaStreamTrack>();
    this.#connection.onTrack.subscribe((track) => {
      // Every new negotiation announces the same track again.
      if (seen.has(track)) return;
      seen.add(track);
      track.onReceiveRtp.subscribe((packet) => this.#receive(packet));
    });
  }

  /** Answers the browser's first offer and each later one. */
  async answer(offer: string): Promise<string> {
    await this.#connection.setRemoteDescription({ type: 'offer', sdp: offer });
    const [transceiver] = this.#connection.getTransceivers();
    if (transceiver && !transceiver.sender.track) {
      await transceiver.sender.replaceTrack(this.#microphone);
      transceiver.setDirection('sendrecv');
    }
    await this.#connection.setLocalDescription(await this.#connection.createAnswer());
    return this.#connection.localDescription!.sdp;
  }

  async offer(): Promise<string> {
    this.#connection.addTransceiver(this.#microphone, { direction: 'sendrecv' });
    await this.#connection.setLocalDescription(await this.#connection.createOffer());
    return this.#connection.localDescription!.sdp;
  }

  async acceptAnswer(answer: string): Promise<void> {
    await this.#connection.setRemoteDescription({ type: 'answer', sdp: answer });
  }

  read(): Frame | undefined {
    if (this.#queue.length >= BUFFERED_FRAMES) this.#isPlaying = true;
    if (!this.#isPlaying) return;
    const frame = this.#queue.shift();
    if (!frame) this.#isPlaying = false;
    return frame;
  }

  write(frame: Frame): void {
    // The library sends whatever was negotiated, so a browser that asked for quiet is left alone here.
    const direction = this.#connection.getTransceivers()[0]?.currentDirection ?? '';
    if (!this.#codec || !direction.startsWith('send')) return;
    const header = new RtpHeader({
      sequenceNumber: this.#sequenceNumber,
      timestamp: this.#timestamp,
      payloadType: OPUS.payloadType,
    });
    this.#sequenceNumber = (this.#sequenceNumber + 1) & 0xffff;
    this.#timestamp = (this.#timestamp + FRAME_SAMPLES) >>> 0;
    this.#microphone.writeRtp(new RtpPacket(header, this.#codec.encode(frame)));
  }

  async close(): Promise<void> {
    if (!this.#codec) return;
    clearTimeout(this.#lossTimer);
    this.#codec.close();
    this.#codec = undefined;
    await this.#connection.close();
  }

  #receive({ header, payload }: ReceivedPacket): void {
    if (!this.#codec) return;
    this.#lossTimer ??= setTimeout(() => this.onLost?.(), LOST_AFTER_MS);
    this.#lossTimer.refresh();
    if (KEYPAD_TYPES.includes(header.payloadType)) {
      this.#receiveKey(header.timestamp, payload);
    } else if (payload.length > 0) {
      this.#queue.push(this.#codec.decode(payload));
      if (this.#queue.length > MAX_QUEUED_FRAMES) this.#queue.shift();
    }
  }

  /** One press is several packets with one timestamp; it counts at the first that marks its end. */
  #receiveKey(timestamp: number, payload: Buffer): void {
    const isEnd = (payload[1]! & 0x80) !== 0;
    if (!isEnd || timestamp === this.#lastKeyTimestamp) return;
    this.#lastKeyTimestamp = timestamp;
    const key = KEYS[payload[0]!];
    if (key) this.onKey?.(key);
  }
}
