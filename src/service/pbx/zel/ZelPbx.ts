import { randomUUID } from 'node:crypto';
import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { setTimeout as sleep } from 'node:timers/promises';
import type { IncomingInviteRequest, IncomingRegisterRequest } from 'sip.js/lib/core/index.js';
import { WebSocketServer } from 'ws';
import type { Direction } from '@/renderer/data';
import type { BackEnd, ServiceContext } from '../../backEnd';
import { Switchboard } from '../audio/Switchboard';
import { Call, type Transfer, type TransferNews } from '../calls/Call';
import { CallJournal } from '../calls/CallJournal';
import type { CallingLeg, Leg } from '../calls/Leg';
import { behaviourOf, normalizeNumber, toJournalNumber } from '../calls/numbers';
import { offerVoicemail } from '../calls/offerVoicemail';
import { type Behaviour, PlayedLeg, prepareCallBack } from '../calls/PlayedLeg';
import { Recorder } from '../calls/Recorder';
import { findChannel, NOBODY_TAKES_CALLS, turnAwayIfBlocked } from '../directory';
import { Steering } from '../Steering';
import { DiallingPhoneLeg, PhoneLeg, RungPhoneLeg } from '../sip/PhoneLeg';
import { Registrar } from '../sip/Registrar';
import { SipConnection, toSipUser } from '../sip/SipConnection';
import { createCallRoutes } from './callRoutes';
import { CredentialBook, type SipCredentials } from './credentials';
import { describeNews } from './transferEvents';

export interface IncomingCall {
  /** The web user whose softphone rings. */
  to: string;
  from: string;
  /** The own number and the channel that the caller dialled. */
  ownNumber?: string;
  channelId?: string;
  sessionId?: string;
  /** Header lines in place of the usual ones. */
  headers?: string[];
}

const IS_OFFLINE: Behaviour = { respondsAfterMs: 0, refuses: 'unavailable' };
const createSessionId = () => `rez-${randomUUID()}`;

const MAX_MESSAGE_BYTES = 65_535;
/** Events usually arrive after the answer to the request that caused them. */
const EVENT_DELAY_MS = 40;

/** The PBX of the softphones: SIP over a WebSocket, and audio through the service. */
export class ZelPbx implements BackEnd {
  readonly steering = new Steering();
  readonly calls = new Set<Call>();
  readonly recorder: Recorder;
  /** Asks for the password again on every INVITE, with this status, as many real PBXs do. */
  challengesInvites?: 401 | 407;
  /** Sees every SIP message of the softphones as it arrives. */
  onMessage?: (message: string) => void;
  #switchboard = new Switchboard();
  #sockets = new WebSocketServer({
    noServer: true,
    maxPayload: MAX_MESSAGE_BYTES,
    handleProtocols: (protocols) => (protocols.has('sip') ? 'sip' : false),
  });
  #connections = new Set<SipConnection>();
  #credentials: CredentialBook;
  #registrar: Registrar;
  #journal: CallJournal;
  readonly routes = createCallRoutes(this);
  readonly #context: ServiceContext;

  constructor(context: ServiceContext, sipSecret: string) {
    this.#context = context;
    this.#credentials = new CredentialBook(context, sipSecret);
    this.#journal = new CallJournal(context);
    this.recorder = new Recorder(context, 'manualRecording');
    this.#registrar = new Registrar((user) => this.#credentials.passwordOfUser(user));
  }

  credentialsFor(webUserId: string): SipCredentials {
    return this.#credentials.credentialsFor(webUserId);
  }

  /** The softphones of this user have to register anew with the new password. */
  changePassword(webUserId: string): void {
    this.#credentials.changePassword(webUserId);
  }

  isRegistered(webUserId: string): boolean {
    return this.countPhones(webUserId) > 0;
  }

  /** Each window is one. */
  countPhones(webUserId: string): number {
    return this.#registrar.findAll(webUserId).length;
  }

  upgrade(request: IncomingMessage, socket: Duplex, head: Buffer, url: URL): boolean {
    if (url.pathname !== '/sip') return false;
    this.#sockets.handleUpgrade(request, socket, head, (webSocket) => {
      webSocket.on('error', () => webSocket.terminate());
      webSocket.on('message', (message) => this.onMessage?.(message.toString()));
      const connection: SipConnection = new SipConnection(
        webSocket,
        {
          onRegister: (register) => this.#guard(this.#onRegister(register, connection)),
          onInvite: (invite) => this.#guard(this.#onInvite(invite, connection)),
        },
        this.#context.log,
      );
      this.#connections.add(connection);
      webSocket.on('close', () => {
        this.#connections.delete(connection);
        // Unless the softphone has come back on another socket before.
        if (!connection.isOpen) this.#registrar.forget(connection);
        this.#showConnection(connection);
      });
    });
    return true;
  }

  /** Somebody calls a web user; the result is the caller, whom a test can hang up or listen with. */
  async ring(incoming: IncomingCall): Promise<PlayedLeg> {
    const caller = new PlayedLeg(normalizeNumber(incoming.from), {});
    if (turnAwayIfBlocked(this.#context, caller, incoming.to)) return caller;
    const callee = this.#createRungLeg(incoming);
    if (!callee) throw new Error(`No softphone of ${incoming.to} is registered`);
    this.#connect(caller, callee);
    offerVoicemail(this.#context, caller, callee);
    await callee.ring();
    return caller;
  }

  /** A registered softphone when the number has one, else somebody whom the service plays. */
  findCallee(number: string, { user, from }: { user: string; from: string }): RungPhoneLeg | PlayedLeg {
    const channel = findChannel(this.#context, number, from);
    if (channel?.members.length === 0) return new PlayedLeg(number, NOBODY_TAKES_CALLS);
    const member = channel?.members.find((id) => id !== user && this.isRegistered(id));
    const phone =
      member && this.#createRungLeg({ to: member, from, ownNumber: number, channelId: channel?.channelId });
    return phone || new PlayedLeg(number, behaviourOf(number));
  }

  /** The first softphone in a call that the condition holds for. */
  findLeg(isMeant: (leg: PhoneLeg) => boolean): { call: Call; leg: PhoneLeg } | undefined {
    for (const call of this.calls) {
      const leg = call.legs.find((leg): leg is PhoneLeg => leg instanceof PhoneLeg && isMeant(leg));
      if (leg) return { call, leg };
    }
    return undefined;
  }

  /** The parties whom a web user is in a call with, as far as the service plays them; the first one first. */
  partnersOf(webUserId: string): PlayedLeg[] {
    const call = this.findLeg(({ user }) => user === webUserId)?.call;
    return call?.legs.filter((leg) => leg instanceof PlayedLeg) ?? [];
  }

  /** Cuts the softphones of a web user off, as a lost network does. */
  disconnect(webUserId: string): void {
    for (const { user, socket } of this.#connections) if (user === webUserId) socket.terminate();
  }

  async close(): Promise<void> {
    for (const call of this.calls) call.hangUp();
    for (const { socket } of this.#connections) socket.terminate();
    this.#switchboard.close();
    this.#sockets.close();
    await this.recorder.finish();
  }

  /** One bad message must not end the service. */
  #guard(handling: Promise<void>): void {
    handling.catch((error) => this.#context.log(`SIP request failed: ${error}`));
  }

  async #onRegister(request: IncomingRegisterRequest, connection: SipConnection): Promise<void> {
    const { status, isDropped } = await this.steering.take('REGISTER');
    if (status) request.reject({ statusCode: status });
    else if (!isDropped) this.#registrar.register(request, connection);
    this.#showConnection(connection);
  }

  #showConnection({ user }: SipConnection): void {
    const person = this.#context.people.find(({ webUserId }) => webUserId === user);
    if (person) this.#context.presence.setConnected(person, this.isRegistered(person.webUserId));
  }

  async #onInvite(request: IncomingInviteRequest, connection: SipConnection): Promise<void> {
    request.trying();
    const { user } = connection;
    if (!user || request.message.from.uri.user !== toSipUser(user)) {
      request.reject({ statusCode: 403 });
      return;
    }
    if (this.challengesInvites && !this.#registrar.authenticate(request, this.challengesInvites)) return;
    const caller = new DiallingPhoneLeg(request, connection, user, readIdentity(request).number);
    const { status, isDropped } = await this.steering.take('INVITE');
    if (status && !caller.hasEnded) request.reject({ statusCode: status });
    if (status || isDropped || !(await caller.prepare())) return;
    const dialled = request.message.ruri?.user ?? '';
    const number = normalizeNumber(dialled);
    const { channelId } = readIdentity(request);
    this.#note(caller, 'OUTGOING', toJournalNumber(dialled), channelId);
    const callee = this.findCallee(number, { user, from: caller.number });
    this.#connect(caller, callee);
    prepareCallBack(callee, () => {
      const callBack = { to: user, from: toJournalNumber(dialled), ownNumber: caller.number, channelId };
      if (this.isRegistered(user)) this.#guard(this.ring(callBack).then(() => {}));
    });
    caller.showRinging();
    await callee.ring();
  }

  #createRungLeg(incoming: IncomingCall): RungPhoneLeg | undefined {
    const [first, ...others] = this.#registrar.findAll(incoming.to);
    if (!first) return undefined;
    const { to, from, ownNumber = '', channelId = '', headers } = incoming;
    const leg = new RungPhoneLeg(first, others, to, normalizeNumber(ownNumber), {
      from: from.replace(/^\+/, ''),
      toDisplayName: `${ownNumber.replace(/^\+/, '')}_${channelId}`,
      sessionId: incoming.sessionId ?? createSessionId(),
      headers,
    });
    leg.isUserBusy = () => !!this.findLeg((other) => other !== leg && other.user === to && !other.hasEnded);
    this.#note(leg, 'INCOMING', from, channelId);
    return leg;
  }

  #note(leg: PhoneLeg, direction: Direction, remoteNumber: string, channelId: string | undefined): void {
    const person = this.#context.people.find(({ webUserId }) => webUserId === leg.user);
    if (!person) return;
    const { sessionId, number: ownNumber } = leg;
    this.#context.presence.follow(leg, { person, direction, channelId });
    this.#journal.follow(leg, { person, channelId, sessionId, direction, ownNumber, remoteNumber });
  }

  #connect(caller: CallingLeg, callee: Leg): void {
    const call: Call = new Call(caller, callee, this.#switchboard, {
      onEnd: () => void this.calls.delete(call),
      onTransferNews: (transfer, news) => {
        void this.#report(transfer, news);
        if (news.type === 'failed' && transfer.legs.CONCIERGE.hasEnded) this.#ringBack(call, transfer);
      },
    });
    this.calls.add(call);
  }

  /** Whoever left while the target still rang gets the first party back, if only as a missed call. */
  #ringBack(call: Call, { legs: { CONCIERGE: concierge } }: Transfer): void {
    const { entry } = concierge;
    if (!entry) return;
    this.#journal.withdrawTransfer(concierge);
    const { person, remoteNumber: from, ownNumber, channelId } = entry;
    let callee: RungPhoneLeg | PlayedLeg | undefined = this.#createRungLeg({
      to: person.webUserId,
      from,
      ownNumber,
      channelId,
    });
    if (!callee) {
      callee = new PlayedLeg(ownNumber, IS_OFFLINE);
      this.#journal.follow(callee, { ...entry, direction: 'INCOMING', sessionId: createSessionId() });
    }
    call.addCallee(callee);
    void callee.ring();
  }

  /** Tells the softphones that run the transfer or are its target, each on the channel of its own call. */
  async #report(transfer: Transfer, news: TransferNews): Promise<void> {
    const { name, fields } = describeNews(transfer, news);
    const { isDropped, times = 1 } = await this.steering.take(name);
    if (isDropped) return;
    await sleep(EVENT_DELAY_MS);
    for (const leg of [transfer.legs.CONCIERGE, transfer.legs.TARGET]) {
      if (!(leg instanceof PhoneLeg)) continue;
      const accountId = this.#context.people.find(({ webUserId }) => webUserId === leg.user)?.accountId;
      const event = {
        callSid: leg.sessionId,
        transferId: transfer.id,
        accountId,
        timestamp: Date.now(),
        transferType: 'ATTENDED',
        transferOrigin: 'SOFTWARE',
        ...fields,
      };
      for (let i = 0; i < times; i++) {
        this.#context.push.trigger(`private-${accountId}-${leg.sessionId}`, name, event);
      }
    }
  }
}

/** The number that the caller chose to show, and the channel that the call belongs to. */
function readIdentity({ message }: IncomingInviteRequest): { number: string; channelId?: string } {
  const identity = message.getHeader('p-preferred-identity') ?? '';
  const [, channelId, user] = /^"([^"]*)" <sip:([^@>]+)@/.exec(identity) ?? [];
  const isAnonymous = !user || message.getHeader('privacy')?.includes('id');
  return { number: isAnonymous ? 'anonymous' : normalizeNumber(user), channelId };
}
