import { MediaStreamTrack, type RtpPacket as ReceivedPacket, RtpHeader, RtpPacket } from 'werift';
import { createConnection, createFreshConnection, describe, OPUS } from './createConnection';
import { type AudioEnd, FRAME_SAMPLES, type Frame } from './frames';
import { OpusCodec } from './OpusCodec';

/** Chromium sends digits with the 8 kHz type even beside Opus. */
const KEYPAD_TYPES = [110, 126];
const KEYS = '0123456789*#ABCD';

/** Frames collected before playing, which evens out packets that arrive in bursts. */
const BUFFERED_FRAMES = 3;
const MAX_QUEUED_FRAMES = 10;

/** Browsers send without a pause, RTCP every 7.5 s at the latest; a closed page says no goodbye. */
const LOST_AFTER_MS = 8000;
/** The app gives up earlier, and takes its offer back unless its page was closed. */
const UNANSWERED_AFTER_MS = 30_000;

/** The service's end of one WebRTC connection: what the browser says can be read, what is written it hears. */
export class MediaPeer implements AudioEnd {
  onKey?: (key: string) => void;
  /** The browser has gone, as when its page was closed. */
  onLost?: () => void;

  readonly #events = {
    onPacket: (packet: ReceivedPacket) => this.#receive(packet),
    onLost: () => {
      if (this.#codec) this.onLost?.();
    },
  };
  #connection = createConnection(this.#events);
  #codec: OpusCodec | undefined = new OpusCodec();
  #microphone = new MediaStreamTrack({ kind: 'audio' });
  #queue: Frame[] = [];
  #isPlaying = false;
  #sequenceNumber = 0;
  #timestamp = 0;
  #lastKeyTimestamp?: number;
  #lossTimer?: NodeJS.Timeout;

  /** Answers the browser's first offer and each later one. */
  async answer(offer: string): Promise<string> {
    const known = this.#connection.remoteDescription?.sdp;
    // The browser looks for a new way for its audio, which the library can only find once per connection.
    if (known && readUfrag(known) !== readUfrag(offer)) {
      const previous = this.#connection;
      this.#connection = await createFreshConnection(this.#events);
      await previous.close();
    }
    // The library would ignore all ways of a later attempt than its own first one.
    const sdp = offer.replace(/ generation \d+/g, '');
    await this.#connection.setRemoteDescription({ type: 'offer', sdp });
    const [transceiver] = this.#connection.getTransceivers();
    if (transceiver && !transceiver.sender.track) {
      await transceiver.sender.replaceTrack(this.#microphone);
      transceiver.setDirection('sendrecv');
    }
    return describe(this.#connection);
  }

  offer(): Promise<string> {
    const { sender, receiver } = this.#connection.addTransceiver(this.#microphone, { direction: 'sendrecv' });
    // Once the last microphone is unplugged, the browser sends no RTP but still RTCP.
    for (const { onRtcp } of [sender, receiver]) onRtcp.subscribe(() => this.#lossTimer?.refresh());
    this.#lossTimer = setTimeout(() => this.onLost?.(), UNANSWERED_AFTER_MS);
    return describe(this.#connection);
  }

  async acceptAnswer(answer: string): Promise<void> {
    await this.#connection.setRemoteDescription({ type: 'answer', sdp: answer });
    clearTimeout(this.#lossTimer);
    this.#lossTimer = undefined;
  }

  /** As when the browser has changed to another network: nothing gets through until an ICE restart. */
  breakIce(): Promise<void> {
    return this.#connection.close();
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

const readUfrag = (sdp: string) => /a=ice-ufrag:(\S+)/.exec(sdp)?.[1];
