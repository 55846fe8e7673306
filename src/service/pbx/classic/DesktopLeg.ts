/*
 * Turns what happens to an app's side of a call into named events, which go to the callback given
 * to the constructor. Ringing only sends news, while accepting and ending also change the state
 * kept by the base class. Both look at that state first, so a second accept or end sends nothing.
 */
import type { Direction } from '@/renderer/data';
import type { Person } from '../../backEnd';
import type { AudioEnd } from '../audio/frames';
import { type CallingLeg, type EndCause, Leg } from '../calls/Leg';
import type { Desktops } from './Desktops';
import { KeyCodes } from './KeyCodes';

export interface DesktopCall {
  callId: string;
  sessionId: string;
  direction: Direction;
  fromNumber: string;
  toNumber: string;
  channelId?: string;
  phoneId: string;
}

export type CallNews =
  | 'CALL_INCOMING_EVENT'
  | 'CALL_RINGING_EVENT'
  | 'CALL_ACCEPTED_EVENT'
  | 'CALL_TERMINATED_EVENT'
  | 'CALL_TRANSFER_FAILED_EVENT';

/** An app's part in a call, which hears of everything by events. */
export class DesktopLeg extends Leg implements CallingLeg {
  readonly audio: AudioEnd;
  readonly keys = new KeyCodes();
  isRecorded = false;
  readonly #tell: (leg: DesktopLeg, news: CallNews, cause?: EndCause) => void;

  constructor(
    readonly person: Person,
    readonly call: DesktopCall,
    /** The device that placed the call or answered it. */
    public deviceId: string,
    desktops: Desktops,
    tell: (leg: DesktopLeg, news: CallNews, cause?: EndCause) => void,
  ) {
    super();
    this.#tell = tell;
    // The device id is read anew for each frame, so a rung leg, created with an empty id, gets the
    // audio of whichever device accepts.
    this.audio = desktops.audioOf(person, () => this.deviceId);
  }

  get number(): string {
    const { direction, fromNumber, toNumber } = this.call;
    // The user's own number: 100 both for an outgoing call from 100 to 200 and for an incoming one
    // from 200 to 100.
    return direction === 'OUTGOING' ? fromNumber : toNumber;
  }

  ring(): void {
    this.#tell(this, 'CALL_INCOMING_EVENT');
  }

  showRinging(): void {
    this.#tell(this, 'CALL_RINGING_EVENT');
  }

  connect(): void {
    this.accept(this.deviceId);
  }

  accept(deviceId: string): void {
    if (this.isAnswered || this.hasEnded) return;
    // Set before the news goes out, because the event carries this id.
    this.deviceId = deviceId;
    this.#tell(this, 'CALL_ACCEPTED_EVENT');
    this.markAnswered();
  }

  protected release(): void {}

  protected override markEnded(cause: EndCause): void {
    if (this.hasEnded) return;
    this.#tell(this, 'CALL_TERMINATED_EVENT', cause);
    super.markEnded(cause);
  }
}
