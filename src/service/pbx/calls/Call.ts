/*
 * Keeps the legs of one call together, decides who hears whom, and settles what follows when a leg
 * answers or ends. Legs report through the onAnswer and onEnd callbacks set here. Those events,
 * like holds, taps and transfers, change the shared state, and #connectAudio then works out the
 * audio routes afresh from it. A transfer adds a third leg and lasts while `transfer` is set; its
 * outcome goes to the observer. When a single leg is left it is hung up too, and the end of the
 * last leg ends the call.
 */
import { randomUUID } from 'node:crypto';
import type { Listener, Speaker } from '../audio/frames';
import type { Switchboard } from '../audio/Switchboard';
import { createTone, HOLD_MUSIC, RINGBACK } from '../audio/tones';
import type { CallingLeg, EndCause, Leg } from './Leg';

export type TransferRole = 'INITIAL' | 'TARGET' | 'CONCIERGE';

export interface Transfer {
  readonly id: string;
  readonly legs: Record<TransferRole, Leg>;
  readonly note?: string;
  /** The channel of the concierge. */
  readonly channelId?: string;
  readonly leftAt: Partial<Record<TransferRole, number>>;
  /** The parties whom the concierge talks to at the moment. */
  activeLines: readonly TransferRole[];
}

export type TransferNews =
  | { type: 'started' }
  | { type: 'dialed' }
  | { type: 'answered' }
  | { type: 'linesChanged' }
  | { type: 'finished'; isCompleted: boolean; connected: readonly TransferRole[] }
  | { type: 'failed'; cause: EndCause };

export interface CallObserver {
  onTransferNews?(transfer: Transfer, news: TransferNews): void;
  onEnd?(call: Call): void;
}

/** Longer than any phone rings by itself. */
const RING_TIMEOUT_MS = 200_000;
const BYE_DELAY_MS = 100;

/** Two parties who talk, and a third while one of them transfers the other. */
export class Call {
  transfer?: Transfer;
  /**
   * Legs that have not ended, the caller first while still there. An ended leg has to leave this
   * list, since its length decides whether the call goes on.
   */
  #legs: Leg[];
  #holding = new Set<Leg>();
  #taps = new Map<Leg, Listener>();
  readonly #switchboard: Switchboard;
  readonly #observer: CallObserver;

  constructor(
    readonly caller: CallingLeg,
    readonly callee: Leg,
    switchboard: Switchboard,
    observer: CallObserver,
  ) {
    this.#switchboard = switchboard;
    this.#observer = observer;
    this.#legs = [caller];
    caller.onEnd = (cause) => this.#onLegEnd(caller, cause);
    this.addCallee(callee, () => caller.connect());
  }

  get legs(): readonly Leg[] {
    return this.#legs;
  }

  /** Somebody who is rung for those who are in the call. */
  addCallee(callee: Leg, onAnswer = () => {}): void {
    this.#legs.push(callee);
    callee.onEnd = (cause) => this.#onLegEnd(callee, cause);
    callee.onAnswer = () => {
      onAnswer();
      this.#connectAudio();
    };
    // The timer is not cleared on an answer or an early end: it checks isAnswered, and hangUp does
    // nothing on an ended leg. Thanks to unref it does not keep the process alive.
    setTimeout(() => {
      if (!callee.isAnswered) callee.hangUp('noAnswer');
    }, RING_TIMEOUT_MS).unref();
    this.#connectAudio();
  }

  setHold(leg: Leg, isHolding: boolean): void {
    if (isHolding) this.#holding.add(leg);
    else this.#holding.delete(leg);
    this.#connectAudio();
  }

  /** The tap hears the leg and whom the leg hears, until it is taken off or the leg ends. */
  setTap(leg: Leg, tap: Listener | undefined): void {
    // The former tap is disconnected here because #connectAudio visits just the taps in the map
    // and would not touch it any more.
    this.#removeTap(leg);
    if (tap) this.#taps.set(leg, tap);
    this.#connectAudio();
  }

  /** The leg becomes the concierge: its partner waits while it speaks to the target. */
  startTransfer(concierge: Leg, target: Leg, about: Pick<Transfer, 'note' | 'channelId'> = {}): Transfer {
    const initial = this.#legs.find((leg) => leg !== concierge);
    // Checked before anything changes, so a refused transfer leaves the call as it was. The
    // concierge must be in the call, with a partner and no transfer under way.
    if (this.transfer || !initial || !this.#legs.includes(concierge)) throw new Error('No call to transfer');
    const transfer: Transfer = {
      id: randomUUID(),
      legs: { INITIAL: initial, TARGET: target, CONCIERGE: concierge },
      activeLines: ['TARGET'],
      leftAt: {},
      ...about,
    };
    // Must be set before addCallee, whose #connectAudio reads it: the first party gets hold music
    // at once, and the concierge the ringback of the target.
    this.transfer = transfer;
    // From here activeLines says who waits. A hold left over would keep its leg in silence even
    // while its line is active.
    this.#holding.clear();
    this.addCallee(target, () => {
      this.#tell(transfer, { type: 'answered' });
      // The concierge left while the target was ringing, so #onTransferLegEnd kept the transfer
      // open. The answer completes it.
      if (concierge.hasEnded) this.#finishTransfer(true);
    });
    this.#tell(transfer, { type: 'started' });
    this.#tell(transfer, { type: 'dialed' });
    return transfer;
  }

  setActiveLines(activeLines: readonly TransferRole[]): void {
    if (!this.transfer) return;
    this.transfer.activeLines = activeLines;
    this.#connectAudio();
    this.#tell(this.transfer, { type: 'linesChanged' });
  }

  /** Leaves the concierge with the other of the two. Who goes hears of it before their call ends. */
  abortTransfer(leavingRole: 'INITIAL' | 'TARGET' = 'TARGET'): void {
    const leaving = this.transfer?.legs[leavingRole];
    if (!leaving) return;
    // Without callbacks, the delayed hangUp cannot come back into #onLegEnd, and a late answer no
    // longer touches this call. Removing the leg before #finishTransfer keeps it out of
    // `connected`: when the target goes, that is INITIAL and CONCIERGE.
    leaving.onEnd = undefined;
    leaving.onAnswer = undefined;
    this.#remove(leaving);
    this.#finishTransfer(false);
    this.#connectAudio();
    setTimeout(() => leaving.hangUp('cancelled'), BYE_DELAY_MS);
  }

  hangUp(): void {
    // Cleared first, so the ends of the legs are not taken for steps of a transfer and send no
    // transfer news.
    this.transfer = undefined;
    for (const leg of [...this.#legs]) leg.hangUp();
  }

  #remove(leg: Leg): void {
    this.#legs = this.#legs.filter((other) => other !== leg);
    this.#holding.delete(leg);
    this.#removeTap(leg);
    this.#switchboard.disconnect(leg.audio);
  }

  #removeTap(leg: Leg): void {
    const tap = this.#taps.get(leg);
    if (tap) this.#switchboard.disconnect(tap);
    this.#taps.delete(leg);
  }

  #onLegEnd(leg: Leg, cause: EndCause): void {
    // The leg goes first, so that both `connected` and the count of remaining legs leave it out.
    this.#remove(leg);
    if (this.transfer) this.#onTransferLegEnd(this.transfer, leg, cause);
    // Read after the transfer was dealt with, which may have cleared it. A callee who declines
    // passes `declined` on to the caller; a caller who gives up early leaves the callee with
    // `cancelled`. Hanging up the last leg leads back here with an empty list, and then onEnd goes
    // out.
    const [last, another] = this.#legs;
    if (!last) this.#observer.onEnd?.(this);
    else if (another || this.transfer) this.#connectAudio();
    // Whoever still rings hears only that the caller has given up.
    else last.hangUp(last === this.caller || last.isAnswered ? cause : 'cancelled');
  }

  #onTransferLegEnd(transfer: Transfer, leg: Leg, cause: EndCause): void {
    const { TARGET: target, INITIAL: initial } = transfer.legs;
    const role = rolesOf(transfer).find((name) => transfer.legs[name] === leg);
    if (role) transfer.leftAt[role] = Date.now();
    // Handlers of `leg.ended` run after this synchronous code, so the journal already finds the
    // number when it writes the end of the call.
    if (role === 'CONCIERGE' && !initial.hasEnded) leg.transferredTo = target.number;
    if (leg === target && !target.isAnswered) {
      this.transfer = undefined;
      this.#tell(transfer, { type: 'failed', cause });
    } else if (leg === target) {
      this.#finishTransfer(false);
    } else if (target.isAnswered || initial.hasEnded) {
      this.#finishTransfer(true);
    }
    // Otherwise the concierge has left early, and the first party waits for the target to answer.
  }

  #finishTransfer(isCompleted: boolean): void {
    const transfer = this.transfer;
    if (!transfer) return;
    this.transfer = undefined;
    // The order follows the keys of `legs`. When the concierge leaves after the answer, this gives
    // INITIAL and TARGET.
    const connected = rolesOf(transfer).filter((role) => this.#legs.includes(transfer.legs[role]));
    this.#tell(transfer, { type: 'finished', isCompleted, connected });
  }

  #tell(transfer: Transfer, news: TransferNews): void {
    this.#observer.onTransferNews?.(transfer, news);
  }

  /**
   * Has to run after each change to legs, holds, taps or the transfer. Unanswered legs get no
   * routes yet, and the tap of a holding leg gets an empty list, so it records neither side.
   */
  #connectAudio(): void {
    for (const leg of this.#legs) {
      if (!leg.isAnswered) continue;
      const heard = this.#heardBy(leg);
      this.#switchboard.connect(leg.audio as Listener, heard);
      const tap = this.#taps.get(leg);
      if (tap) this.#switchboard.connect(tap, this.#holding.has(leg) ? [] : [leg.audio, ...heard]);
    }
  }

  /**
   * The leg's own hold comes before everything else. A leg without partners hears music, and each
   * partner counts by itself: ringback while it rings, music while it holds, otherwise its voice.
   */
  #heardBy(leg: Leg): Speaker[] {
    if (this.#holding.has(leg)) return [];
    const partners = this.#partnersOf(leg);
    if (partners.length === 0) return [createTone(HOLD_MUSIC)];
    return partners.map((partner) => {
      if (!partner.isAnswered) return createTone(RINGBACK);
      return this.#holding.has(partner) ? createTone(HOLD_MUSIC) : partner.audio;
    });
  }

  #partnersOf(leg: Leg): Leg[] {
    const others = this.#legs.filter((other) => other !== leg);
    if (!this.transfer) return others;
    const { legs, activeLines } = this.transfer;
    if (legs.CONCIERGE.hasEnded) return others;
    // With TARGET active, concierge and target hear each other and the first party has no
    // partners. With INITIAL and TARGET active, all three talk together.
    const talking = [legs.CONCIERGE, ...activeLines.map((role) => legs[role])];
    return talking.includes(leg) ? others.filter((other) => talking.includes(other)) : [];
  }
}

const rolesOf = ({ legs }: Transfer) => Object.keys(legs) as TransferRole[];
