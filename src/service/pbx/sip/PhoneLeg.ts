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

/** A softphone's part in a call, once its SIP session stands. */
export abstract class PhoneLeg extends Leg {
  audio = new MediaPeer();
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
  ) {
    super();
    this.#follow();
  }

  #lose = () => this.markEnded('hungUp');

  #follow(): void {
    this.audio.onKey = (key) => {
      this.keys += key;
    };
    // A crashed page says no goodbye, but one whose network broke may come back to its call.
    this.connection.onLost.add(this.#lose);
  }

  /** Another softphone of the user takes this one's part, with audio of its own. */
  protected moveTo(connection: SipConnection): void {
    this.connection.onLost.delete(this.#lose);
    void this.audio.close();
    this.connection = connection;
    this.audio = new MediaPeer();
    this.#follow();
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

/** A softphone that the PBX rings. When it can't take the call, the user's next one rings. */
export class RungPhoneLeg extends PhoneLeg {
  #invite?: OutgoingInviteRequest;
  #hasMedia = false;
  /** The phone's last answer, for whoever wants to look into it. */
  response?: IncomingResponse;
  /** Whether the user is in another call: the phone turns a second caller away as if the user had declined. */
  isUserBusy = () => false;

  constructor(
    public registration: Registration,
    /** The user's other softphones. */
    readonly others: Registration[],
    user: string,
    number: string,
    readonly ringing: Ringing,
  ) {
    super(user, number, ringing.sessionId, registration.connection);
  }

  async ring(): Promise<void> {
    const { audio } = this;
    const isCurrent = () => this.audio === audio;
    const offer = await audio.offer();
    if (this.hasEnded || !isCurrent()) return;
    const { core } = this.connection;
    const { from, toDisplayName, sessionId, headers } = this.ringing;
    const message = core.makeOutgoingRequestMessage(
      'INVITE',
      this.registration.contact,
      new URI('sip', from, SIP_DOMAIN),
      new URI('sip', toSipUser(this.user), SIP_DOMAIN),
      { fromDisplayName: from, toDisplayName },
      [`Contact: ${core.configuration.contact}`, ...(headers ?? [`${SESSION_HEADER}: ${sessionId}`])],
      sdp(offer),
    );
    this.#invite = core.invite(message, {
      onProgress: (response) => {
        // The phone prepares its audio while it rings; the answer then carries no description of its own.
        if (response.message.hasHeader('rseq')) response.prack();
        if (isCurrent()) void this.#acceptMedia(response);
      },
      onAccept: (response) => {
        response.ack();
        if (!isCurrent()) return void response.session.bye();
        this.response = response;
        this.attach(response.session);
        if (this.hasEnded) response.session.bye();
        else void this.#acceptMedia(response).then(() => this.markAnswered());
      },
      onReject: (response) => {
        if (!isCurrent()) return;
        this.response = response;
        const { statusCode } = response.message;
        if (statusCode === 480 && this.ringNext()) return;
        const cause = causeOf(statusCode);
        this.markEnded(cause === 'declined' && this.isUserBusy() ? 'busy' : cause);
      },
    });
  }

  /** False when there is none, or no need. */
  ringNext(): boolean {
    const next = this.others.find(({ connection }) => connection.isOpen);
    if (!next || this.isAnswered || this.hasEnded) return false;
    this.others.splice(0, this.others.indexOf(next) + 1);
    this.#invite?.cancel();
    this.#hasMedia = false;
    this.registration = next;
    this.moveTo(next.connection);
    void this.ring();
    return true;
  }

  protected refuse(): void {
    this.#invite?.cancel();
  }

  async #acceptMedia({ message }: IncomingResponse): Promise<void> {
    if (this.#hasMedia || !message.body || this.hasEnded) return;
    this.#hasMedia = true;
    const { audio } = this;
    await audio.acceptAnswer(message.body).catch(() => {
      if (this.audio === audio) this.hangUp('unavailable');
    });
  }
}
