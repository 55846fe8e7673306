import { randomUUID } from 'node:crypto';
import { setTimeout as sleep } from 'node:timers/promises';
import type { BackEnd, Person, ServiceContext } from '../../backEnd';
import { Switchboard } from '../audio/Switchboard';
import { Call } from '../calls/Call';
import { CallJournal, terminationReasons } from '../calls/CallJournal';
import type { CallingLeg, EndCause, Leg } from '../calls/Leg';
import { behaviourOf, normalizeNumber, toJournalNumber } from '../calls/numbers';
import { offerVoicemail } from '../calls/offerVoicemail';
import { PlayedLeg, prepareCallBack } from '../calls/PlayedLeg';
import { Recorder } from '../calls/Recorder';
import { findChannel, NOBODY_TAKES_CALLS, turnAwayIfBlocked } from '../directory';
import { Steering } from '../Steering';
import { createCallRoutes } from './callRoutes';
import { type CallNews, DesktopLeg } from './DesktopLeg';
import { Desktops } from './Desktops';
import type { KeyCommand } from './KeyCodes';

export interface IncomingDesktopCall {
  /** The web user whose apps ring. */
  to: string;
  from: string;
  ownNumber?: string;
  channelId?: string;
}

export interface PlacedCall {
  phoneNumber: string;
  senderPhoneNumber: string;
  clientId: string;
  callId: string;
  sessionId: string;
  channelId?: string;
  phoneId?: string;
}

/** Events usually arrive after the answer to the request that caused them. */
const EVENT_DELAY_MS = 40;

/** The app takes its audio as lost much earlier. */
const AUDIO_LIMIT_MS = 30_000;

const channelOf = ({ uid }: Person) => `private-encrypted-${uid}`;

/** The PBX of accounts whose calls run in the service: control by REST, news by events, audio by one peer. */
export class ClassicPbx implements BackEnd {
  readonly steering = new Steering();
  readonly calls = new Set<Call>();
  readonly recorder: Recorder;
  readonly desktops = new Desktops();
  #switchboard = new Switchboard();
  readonly routes = createCallRoutes(this);
  #journal: CallJournal;
  readonly #context: ServiceContext;

  constructor(context: ServiceContext) {
    this.#context = context;
    this.recorder = new Recorder(context, 'recording');
    this.#journal = new CallJournal(context);
    // An app that is opened while a call rings rings too.
    context.push.people.on('listens', (person, channel) => {
      if (channel !== channelOf(person)) return;
      for (const leg of [...this.calls].flatMap(({ legs }) => legs)) {
        const isRinging = leg instanceof DesktopLeg && leg.call.direction === 'INCOMING' && !leg.isAnswered;
        if (isRinging && leg.person === person) leg.ring();
      }
    });
  }

  /** Somebody calls a user; the result is the caller, whom a test can hang up or listen with. */
  ring({ to, from, ownNumber = '', channelId }: IncomingDesktopCall): PlayedLeg {
    const caller = new PlayedLeg(normalizeNumber(from), {});
    if (turnAwayIfBlocked(this.#context, caller, to)) return caller;
    const person = this.#context.people.find(({ webUserId }) => webUserId === to);
    if (!person) throw new Error(`Nobody is called ${to}`);
    const callee = this.#createRungLeg(person, { from: toJournalNumber(from), to: ownNumber, channelId });
    this.#connect(caller, callee);
    offerVoicemail(this.#context, caller, callee);
    callee.ring();
    return caller;
  }

  place(person: Person, placed: PlacedCall): void {
    const from = normalizeNumber(placed.senderPhoneNumber);
    const number = normalizeNumber(placed.phoneNumber);
    const { callId, sessionId, channelId, phoneId = '', clientId } = placed;
    const call: DesktopLeg['call'] = {
      callId,
      sessionId,
      direction: 'OUTGOING',
      fromNumber: from,
      toNumber: number,
      channelId,
      phoneId,
    };
    const caller = this.#createLeg(person, clientId, call, toJournalNumber(placed.phoneNumber));
    const callee = this.#findCallee(number, person, from);
    this.#connect(caller, callee);
    prepareCallBack(callee, () => {
      if (this.#isReachable(person))
        this.ring({ to: person.webUserId, from: placed.phoneNumber, ownNumber: from, channelId });
    });
    caller.showRinging();
    callee.ring();
    this.expectAudio(caller);
  }

  /** A page that is closed before its audio has come can't be missed by it, and its call would never end. */
  expectAudio(leg: DesktopLeg): void {
    this.#context.later(AUDIO_LIMIT_MS, () => {
      if (!this.desktops.has(leg.person, leg.deviceId)) leg.hangUp();
    });
  }

  findLeg(isMeant: (leg: DesktopLeg) => boolean): { call: Call; leg: DesktopLeg } | undefined {
    for (const call of this.calls) {
      const leg = call.legs.find((leg): leg is DesktopLeg => leg instanceof DesktopLeg && isMeant(leg));
      if (leg) return { call, leg };
    }
    return undefined;
  }

  /** The parties whom a web user is in a call with, as far as the service plays them; the first one first. */
  partnersOf(webUserId: string): PlayedLeg[] {
    const call = this.findLeg(({ person }) => person.webUserId === webUserId)?.call;
    return call?.legs.filter((leg) => leg instanceof PlayedLeg) ?? [];
  }

  run(command: KeyCommand, call: Call, leg: DesktopLeg): void {
    switch (command.type) {
      case 'transfer': {
        if (call.transfer) break;
        const target = this.#findCallee(normalizeNumber(command.number), leg.person, leg.number);
        call.startTransfer(leg, target);
        target.ring();
        break;
      }
      case 'switchLines':
        call.setActiveLines(call.transfer?.activeLines[0] === 'TARGET' ? ['INITIAL'] : ['TARGET']);
        break;
      case 'startConference':
        call.setActiveLines(['INITIAL', 'TARGET']);
        break;
      case 'abortTransfer':
        call.abortTransfer();
    }
  }

  async close(): Promise<void> {
    for (const call of this.calls) call.hangUp();
    this.#switchboard.close();
    await this.desktops.close();
    await this.recorder.finish();
  }

  /** A colleague whose app can be rung, else somebody whom the service plays. */
  #findCallee(number: string, caller: Person, from: string): DesktopLeg | PlayedLeg {
    const channel = findChannel(this.#context, number, from);
    if (channel?.members.every((member) => this.#isOffline(member)))
      return new PlayedLeg(number, NOBODY_TAKES_CALLS);
    const colleague = this.#context.people.find(
      (person) =>
        person !== caller && channel?.members.includes(person.webUserId) && this.#isReachable(person),
    );
    return colleague
      ? this.#createRungLeg(colleague, { from, to: number, channelId: channel?.channelId })
      : new PlayedLeg(number, behaviourOf(number));
  }

  /** Has phones, and none of them is connected. */
  #isOffline(webUserId: string): boolean {
    const { people, documents } = this.#context;
    const person = people.find((other) => other.webUserId === webUserId);
    const phones = person ? documents.list(`users/${person.uid}/phones`) : [];
    return phones.length > 0 && phones.every(({ data }) => data.state !== 'REGISTER_SUCCESS');
  }

  /** The app rings only while it is open and one of the user's phones is connected with it. */
  #isReachable(person: Person): boolean {
    const phones = this.#context.documents.list(`users/${person.uid}/phones`);
    if (!phones.some(({ data }) => data.state === 'REGISTER_SUCCESS')) return false;
    return this.#context.push.members().some(({ channels }) => channels.includes(channelOf(person)));
  }

  #createRungLeg(person: Person, about: { from: string; to: string; channelId?: string }): DesktopLeg {
    return this.#createLeg(person, '', {
      callId: randomUUID(),
      sessionId: randomUUID(),
      direction: 'INCOMING',
      fromNumber: about.from,
      toNumber: normalizeNumber(about.to),
      channelId: about.channelId,
      phoneId: '',
    });
  }

  #createLeg(
    person: Person,
    deviceId: string,
    call: DesktopLeg['call'],
    dialled = call.toNumber,
  ): DesktopLeg {
    const leg = new DesktopLeg(person, call, deviceId, this.desktops, (leg, news, cause) => {
      void this.#tell(leg, news, cause);
    });
    const isIncoming = call.direction === 'INCOMING';
    this.#context.presence.follow(leg, { ...call, person });
    this.#journal.follow(leg, {
      ...call,
      person,
      ownNumber: isIncoming ? call.toNumber : call.fromNumber,
      remoteNumber: isIncoming ? call.fromNumber : dialled,
    });
    return leg;
  }

  #connect(caller: CallingLeg, callee: Leg): void {
    const call: Call = new Call(caller, callee, this.#switchboard, {
      onEnd: () => void this.calls.delete(call),
      onTransferNews: ({ legs: { INITIAL: initial, CONCIERGE: concierge, TARGET: target } }, { type }) => {
        // Whoever aborts a transfer knows it; the target then ends later.
        const isBackWithFirst = target.hasEnded && !concierge.hasEnded;
        if (isBackWithFirst && concierge instanceof DesktopLeg)
          void this.#tell(concierge, 'CALL_TRANSFER_FAILED_EVENT');
        // An app isn't told who else is on the line now, so it couldn't name them.
        if (initial.hasEnded) concierge.hangUp();
        if (type === 'failed' && concierge.hasEnded) this.#ringBack(call, concierge);
      },
    });
    this.calls.add(call);
  }

  /** Whoever left while the target still rang gets the first party back, if only as a missed call. */
  #ringBack(call: Call, concierge: Leg): void {
    const { entry } = concierge;
    if (!entry) return;
    this.#journal.withdrawTransfer(concierge);
    const { person, remoteNumber: from, ownNumber: to, channelId } = entry;
    const callee = this.#createRungLeg(person, { from, to, channelId });
    call.addCallee(callee);
    callee.ring();
  }

  /** Every app of the user hears of it, also those that don't take part. */
  async #tell({ person, call, deviceId }: DesktopLeg, news: CallNews, cause?: EndCause): Promise<void> {
    const { direction, channelId, ...fields } = call;
    const event = {
      ...fields,
      ...(deviceId && { deviceId }),
      ...(cause && { reason: terminationReasons[cause] }),
      targetChannelId: channelId,
      apiCall: { direction },
    };
    const { isDropped, times = 1 } = await this.steering.take(news);
    if (isDropped) return;
    await sleep(EVENT_DELAY_MS);
    for (let i = 0; i < times; i++) {
      this.#context.push.trigger(channelOf(person), news, event);
    }
  }
}
