import {
  type IncomingInviteRequest,
  type IncomingResponse,
  type OutgoingInviteRequest,
  type Session,
  SessionState,
  URI,
} from 'sip.js/lib/core/index.js';
import { MediaPeer } from '../audio/MediaPeer';
import { type CallingLeg, type EndCause, Leg } from '../calls/Leg';
import type { Registration } from './Registrar';
import { SIP_DOMAIN, type SipConnection, toSipUser } from './SipConnection';

const SESSION_HEADER = 'X-Client-Correlation-Id';

const sdp = (content: string) => ({
  contentDisposition: 'session',
  contentType: 'application/sdp',
  content,
});
/** The core adds it to the answer of a first INVITE only; phones refuse later ones without it. */
const CONTACT = `Contact: <sip:pbx@${SIP_DOMAIN};transport=ws>`;

const NOT_ACCEPTABLE = { statusCode: 488 };

const REFUSALS: Record<EndCause, { statusCode: number; extraHeaders?: string[] }> = {
  hungUp: { statusCode: 480 },
  busy: { statusCode: 486, extraHeaders: ['Reason: Q.850;cause=17;text="User busy"'] },
  declined: { statusCode: 603 },
  cancelled: { statusCode: 487 },
  noAnswer: { statusCode: 408 },
  unknownNumber: { statusCode: 404 },
  unavailable: { statusCode: 480 },
};

function causeOf(statusCode: number | undefined): EndCause {
  const found = Object.entries(REFUSALS).find(([, refusal]) => refusal.statusCode === statusCode);
  return statusCode === 480 ? 'noAnswer' : ((found?.[0] as EndCause | undefined) ?? 'unavailable');
}

/** What a softphone is told whose user has answered on another one, or goes on there (RFC 3326). */
const ANSWERED_ELSEWHERE = 'SIP;cause=200;text="Call completed elsewhere"';

/** A softphone's part in a call, once its SIP session stands. */
export abstract class PhoneLeg extends Leg {
  /** The digits that were pressed during the call. */
  keys = '';
  /** Running recordings. */
  readonly recordings = new Set<string>();
  #session?: Session;

  constructor(
    /** The web user of the softphone. */
    readonly user: string,
    readonly number: string,
    readonly sessionId: string,
    public connection: SipConnection,
    public audio = new MediaPeer(),
  ) {
    super();
  }

  #lose = () => this.markEnded('hungUp');

  /** From now on the user talks on this softphone, and the call ends with it. */
  protected follow(connection: SipConnection, audio: MediaPeer): void {
    this.connection = connection;
    this.audio = audio;
    audio.onKey = (key) => {
      this.keys += key;
    };
    // A crashed page says no goodbye, but one whose network broke may come back to its call.
    connection.onLost.add(this.#lose);
  }

  protected attach(session: Session): void {
    this.#session = session;
    session.delegate = {
      // A session can't be ended before its acknowledgement.
      onAck: () => {
        if (this.hasEnded) session.bye();
      },
      onInvite: async (request) => {
        try {
          const answer = await this.audio.answer(request.message.body);
          request.accept({ statusCode: 200, extraHeaders: [CONTACT], body: sdp(answer) });
        } catch {
          if (!this.hasEnded) request.reject(NOT_ACCEPTABLE);
        }
      },
      onInfo: (request) => void request.accept(),
      onPrack: (request) => void request.accept(),
      onBye: (request) => {
        request.accept();
        this.markEnded('hungUp');
      },
    };
  }

  /** The user goes on with the call on another phone, which the service doesn't play. */
  moveAway(): void {
    this.#session?.bye(undefined, { extraHeaders: [`Reason: ${ANSWERED_ELSEWHERE}`] });
    this.markEnded('hungUp');
  }

  protected release(cause: EndCause): void {
    if (!this.#session) this.refuse(cause);
    else if (this.#session.sessionState !== SessionState.AckWait) this.#session.bye();
  }

  protected abstract refuse(cause: EndCause): void;

  protected override markEnded(cause: EndCause): void {
    if (this.hasEnded) return;
    this.connection.onLost.delete(this.#lose);
    void this.audio.close();
    super.markEnded(cause);
  }
}

/** The softphone that dialled. */
export class DiallingPhoneLeg extends PhoneLeg implements CallingLeg {
  #answer = '';

  constructor(
    readonly request: IncomingInviteRequest,
    connection: SipConnection,
    user: string,
    number: string,
  ) {
    super(user, number, request.message.getHeader(SESSION_HEADER) ?? '', connection);
    this.follow(connection, this.audio);
    request.delegate = {
      onCancel: () => {
        request.reject({ statusCode: 487 });
        this.markEnded('cancelled');
      },
    };
  }

  /** False when the caller gave up meanwhile, or offers no audio that can be answered. */
  async prepare(): Promise<boolean> {
    try {
      this.#answer = await this.audio.answer(this.request.message.body);
    } catch {
      if (!this.hasEnded) this.request.reject(NOT_ACCEPTABLE);
      this.markEnded('unavailable');
    }
    return !this.hasEnded;
  }

  showRinging(): void {
    if (!this.hasEnded) this.request.progress({ statusCode: 180 });
  }

  /** From now on the caller hears what is written to the audio, though nobody has answered. */
  startEarlyMedia(): void {
    this.request.progress({ statusCode: 183, body: sdp(this.#answer) });
  }

  connect(): void {
    if (this.hasEnded || this.isAnswered) return;
    this.attach(this.request.accept({ statusCode: 200, body: sdp(this.#answer) }).session);
    this.markAnswered();
  }

  protected refuse(cause: EndCause): void {
    this.request.reject(REFUSALS[cause]);
  }
}

export interface Ringing {
  from: string;
  /** The own number and the channel that was dialled, which the phone reads from the To name. */
  toDisplayName: string;
  sessionId: string;
  /** Further header lines, or others in place of the usual. */
  headers?: string[];
}

/** One of a user's softphones while it rings. */
class Fork {
  readonly audio = new MediaPeer();
  invite?: OutgoingInviteRequest;
  onLost = () => {};
  #media?: Promise<void>;

  constructor(readonly registration: Registration) {}

  /** The phone describes its audio once: as a rule while it rings, or else when it answers. */
  acceptMedia({ message }: IncomingResponse): Promise<void> {
    if (message.body) this.#media ??= this.audio.acceptAnswer(message.body);
    return this.#media ?? Promise.resolve();
  }
}

/** A user whom the PBX rings: on all softphones at once, until one of them answers or declines. */
export class RungPhoneLeg extends PhoneLeg {
  readonly #forks: Set<Fork>;
  /** The phone's last answer, for whoever wants to look into it. */
  response?: IncomingResponse;
  /** Whether the user is in another call: the phone turns a second caller away as if the user had declined. */
  isUserBusy = () => false;

  constructor(
    /** The softphone that has answered, and until then any of those that ring. */
    public registration: Registration,
    others: Registration[],
    user: string,
    number: string,
    readonly ringing: Ringing,
  ) {
    const first = new Fork(registration);
    super(user, number, ringing.sessionId, registration.connection, first.audio);
    this.#forks = new Set([first, ...others.map((other) => new Fork(other))]);
  }

  async ring(): Promise<void> {
    await Promise.all([...this.#forks].map((fork) => this.#ring(fork)));
  }

  async #ring(fork: Fork): Promise<void> {
    const { contact, connection } = fork.registration;
    const offer = await fork.audio.offer();
    if (!this.#forks.has(fork)) return;
    fork.onLost = () => this.#drop(fork, 'unavailable');
    connection.onLost.add(fork.onLost);
    const { core } = connection;
    const { from, toDisplayName, sessionId, headers } = this.ringing;
    const message = core.makeOutgoingRequestMessage(
      'INVITE',
      contact,
      new URI('sip', from, SIP_DOMAIN),
      new URI('sip', toSipUser(this.user), SIP_DOMAIN),
      { fromDisplayName: from, toDisplayName },
      [`Contact: ${core.configuration.contact}`, ...(headers ?? [`${SESSION_HEADER}: ${sessionId}`])],
      sdp(offer),
    );
    fork.invite = core.invite(message, {
      onProgress: (response) => {
        // The phone prepares its audio while it rings; the answer then carries no description of its own.
        if (response.message.hasHeader('rseq')) response.prack();
        fork.acceptMedia(response).catch(() => this.#drop(fork, 'unavailable'));
      },
      onAccept: (response) => {
        response.ack();
        const { session } = response;
        if (!this.#forks.has(fork)) {
          // The 200 has crossed the CANCEL.
          session.bye(undefined, { extraHeaders: this.response && [`Reason: ${ANSWERED_ELSEWHERE}`] });
          return;
        }
        this.#forks.delete(fork);
        connection.onLost.delete(fork.onLost);
        this.#cancelAll(ANSWERED_ELSEWHERE);
        this.registration = fork.registration;
        this.response = response;
        this.follow(connection, fork.audio);
        this.attach(session);
        fork.acceptMedia(response).then(
          () => this.markAnswered(),
          () => this.hangUp('unavailable'),
        );
      },
      onReject: ({ message }) => this.#drop(fork, causeOf(message.statusCode)),
    });
  }

  /** A softphone that can't take the call leaves it to the others; the user's own refusal counts for all. */
  #drop(fork: Fork, cause: EndCause): void {
    if (!this.#forks.has(fork)) return;
    this.#cancel(fork);
    if (cause === 'declined' || this.#forks.size === 0) this.hangUp(this.isUserBusy() ? 'busy' : cause);
  }

  #cancel(fork: Fork, reason?: string): void {
    this.#forks.delete(fork);
    fork.registration.connection.onLost.delete(fork.onLost);
    fork.invite?.cancel(reason);
    void fork.audio.close();
  }

  #cancelAll(reason?: string): void {
    for (const fork of this.#forks) this.#cancel(fork, reason);
  }

  protected refuse(): void {
    this.#cancelAll();
  }
}
