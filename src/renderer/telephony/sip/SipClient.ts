import {
  type Core,
  Grammar,
  type Invitation,
  Inviter,
  Registerer,
  RegistererState,
  SessionState,
  SIPExtension,
  UserAgent,
  type UserAgentOptions,
  UserAgentState,
  Web,
} from 'sip.js';
import { callLogger } from '@/renderer/core/logging';
import { within } from '@/renderer/core/waiting';
import type { AppExtension } from '@/renderer/store';
import { createMediaHandler } from './CallMediaHandler';
import { beginOutage, cancelWithSession, endOutage, hangUp } from './endSession';
import { KeepAlive } from './KeepAlive';
import { isAnsweredElsewhere, type SipSession } from './sipHeaders';

const NO_ANSWER_TIMEOUT_SECONDS = 120;
/** A server that has gone away would keep the un-REGISTER and the socket's close waiting for half a minute. */
const TEARDOWN_TIMEOUT_MS = 2000;
/** So long after an answer another device may turn out to have been quicker. */
const DOUBLE_ANSWER_MS = 5000;

const ICE_RESTART: Web.SessionDescriptionHandlerOptions = { offerOptions: { iceRestart: true } };

export interface SipConnectionEvents {
  onConnected(): void;
  onDisconnected(error?: Error): void;
  onRegistered(): void;
  onUnregistered(): void;
  onRegisterRejected(statusCode: number): void;
}

export interface SipClientEvents extends SipConnectionEvents {
  onInvitation(invitation: Invitation): void;
  onSessionEstablished(session: SipSession): void;
  /** Also for sessions that were never established; comes after the reason of a refusal is known. */
  onSessionEnded(session: SipSession): void;
  /** In place of its end: the user has answered in another window or on another device. */
  onSessionTakenElsewhere(session: SipSession): void;
  getRemoteAudio(session: SipSession): HTMLAudioElement | null;
}

/** What the far side says about an INVITE before the call is answered. */
export interface CallResponseHandlers {
  onProgress(statusCode: number): void;
  onReject(statusCode: number | undefined): void;
}

export interface OutgoingInvite {
  number: string;
  extraHeaders: string[];
  constraints: MediaStreamConstraints;
  responses: CallResponseHandlers;
  /** Hands the session over before anything is sent, so that the user can hang up at any time. */
  onCreated(session: Inviter): void;
}

export interface SipClientOptions {
  credentials: AppExtension;
  userAgentText: string;
  log: UserAgentOptions['logConnector'];
  events: SipClientEvents;
}

/**
 * One SIP user agent on one WebSocket. Losing the socket ends no call: audio doesn't run over it, and the same
 * agent can connect again.
 */
export class SipClient {
  readonly #events: SipClientEvents;
  readonly #userAgent: UserAgent;
  readonly #sessions = new Set<SipSession>();
  #registerer: Registerer | undefined;
  #keepAlive: KeepAlive | undefined;
  #isRetired = false;

  constructor({ credentials, userAgentText, log, events }: SipClientOptions) {
    const { username, password, sipServer, sipServerWebsocketUrl } = credentials;
    const uri = UserAgent.makeURI(`sip:${username}@${sipServer}`);
    if (!uri) throw new Error('The app extension holds no valid SIP address.');
    this.#events = events;
    this.#userAgent = new UserAgent({
      uri,
      authorizationUsername: `${username}@${sipServer}`,
      authorizationPassword: password,
      contactName: username,
      contactParams: { transport: 'wss' },
      userAgentString: userAgentText,
      noAnswerTimeout: NO_ANSWER_TIMEOUT_SECONDS,
      sipExtension100rel: SIPExtension.Supported,
      // A trace holds whole messages, credentials included.
      transportOptions: { server: sipServerWebsocketUrl, traceSip: false },
      sessionDescriptionHandlerFactory: createMediaHandler,
      gracefulShutdown: false,
      logBuiltinEnabled: false,
      logConfiguration: false,
      logConnector: log,
      delegate: {
        onConnect: () => this.#onConnect(),
        onDisconnect: (error) => this.#onDisconnect(error),
        onInvite: (invitation) => {
          this.#manage(invitation);
          events.onInvitation(invitation);
        },
      },
    });
    refuseUnknownSchemes(this.#userAgent);
    readEveryParty(this.#userAgent);
    window.addEventListener('pagehide', this.#onPageHide);
  }

  get isConnected(): boolean {
    return this.#userAgent.isConnected();
  }

  get hasActiveSessions(): boolean {
    return this.#sessions.size > 0;
  }

  /** Opens the socket, or opens it again. */
  async connect(): Promise<void> {
    if (this.#userAgent.state === UserAgentState.Started) await this.#userAgent.reconnect();
    else await this.#userAgent.start();
  }

  /** Finds out whether the socket still carries messages. One that doesn't is closed, which `onDisconnected` tells. */
  async check(): Promise<void> {
    await this.#keepAlive?.check();
  }

  async register(): Promise<void> {
    if (this.#registerer?.state === RegistererState.Registered) return;
    this.#dropRegisterer();
    const registerer = new Registerer(this.#userAgent, { refreshFrequency: 50, logConfiguration: false });
    const isCurrent = () => this.#registerer === registerer;
    this.#registerer = registerer;
    registerer.stateChange.addListener((state) => {
      if (!isCurrent()) return;
      if (state === RegistererState.Registered) {
        endOutage(this.#userAgent);
        this.#events.onRegistered();
        this.#restartIce();
        this.#endForgottenCalls();
      }
      if (state === RegistererState.Unregistered) this.#events.onUnregistered();
    });
    const onReject = ({ message }: Core.IncomingResponse) => {
      if (isCurrent()) this.#events.onRegisterRejected(message.statusCode ?? 0);
    };
    await registerer.register({ requestDelegate: { onReject } });
  }

  /** Sends an un-REGISTER for this client's contact only; other devices of the user stay reachable. */
  async unregister(): Promise<void> {
    const registerer = this.#registerer;
    this.#registerer = undefined;
    if (registerer?.state !== RegistererState.Registered || !this.isConnected) return;
    const answered = new Promise<void>((resolve, reject) => {
      const requestDelegate = { onAccept: () => resolve(), onReject: () => resolve() };
      registerer.unregister({ requestDelegate }).catch(reject);
    });
    await within(TEARDOWN_TIMEOUT_MS, answered, () => {});
  }

  /** Closes the socket. Running calls go on, and the client can connect again. */
  async disconnect(): Promise<void> {
    await within(TEARDOWN_TIMEOUT_MS, this.#userAgent.transport.disconnect(), () => {});
  }

  /** Lets go of the connection for good, but only after the last running call. */
  async retire(): Promise<void> {
    this.#isRetired = true;
    if (this.hasActiveSessions) return;
    window.removeEventListener('pagehide', this.#onPageHide);
    await this.disconnect();
    await this.#userAgent.stop();
  }

  async invite({ number, extraHeaders, constraints, responses, onCreated }: OutgoingInvite): Promise<void> {
    const target = this.#userAgent.configuration.uri.clone();
    target.user = number;
    const inviter = new Inviter(this.#userAgent, target, {
      earlyMedia: true,
      extraHeaders,
      sessionDescriptionHandlerOptions: { constraints },
    });
    this.#manage(inviter);
    let isCancelled = false;
    inviter.stateChange.addListener((state) => {
      isCancelled ||= state === SessionState.Terminating;
    });
    onCreated(inviter);
    const requestDelegate = {
      onProgress: ({ message }: Core.IncomingResponse) => {
        // The far side sends a tone or an announcement of its own.
        if (message.body) this.#playRemoteAudio(inviter);
        responses.onProgress(message.statusCode ?? 0);
      },
      onReject: ({ message }: Core.IncomingResponse) => responses.onReject(message.statusCode),
    };
    try {
      cancelWithSession(inviter, await inviter.invite({ requestDelegate }));
    } catch (error) {
      // Hanging up before the INVITE is out makes sending it fail.
      if (!isCancelled) throw error;
    }
  }

  #onConnect(): void {
    this.#keepAlive = new KeepAlive(this.#userAgent, () => void this.disconnect().catch(() => {}));
    this.#events.onConnected();
  }

  #onDisconnect(error?: Error): void {
    beginOutage(this.#userAgent);
    this.#keepAlive?.stop();
    this.#dropRegisterer();
    this.#events.onDisconnected(error);
  }

  #dropRegisterer(): void {
    const registerer = this.#registerer;
    this.#registerer = undefined;
    registerer?.dispose().catch(() => {});
  }

  #manage(session: SipSession): void {
    this.#sessions.add(session);
    let hasEnded = false;
    let isTakenElsewhere = false;
    let answeredAt = Number.POSITIVE_INFINITY;
    session.delegate = {
      // Only the PBX itself transfers calls: a REFER could make the app dial any number.
      onRefer: (referral) => void referral.reject(),
      onCancel: ({ request }) => {
        isTakenElsewhere = isAnsweredElsewhere(request.getHeader('reason'));
      },
      // Two devices have answered at once, and the other one was quicker. Later on, the running call has moved to another phone.
      onBye: (bye) => {
        isTakenElsewhere =
          performance.now() - answeredAt < DOUBLE_ANSWER_MS &&
          isAnsweredElsewhere(bye.request.getHeader('reason'));
        void bye.accept();
      },
    };
    session.stateChange.addListener((state) => {
      if (state === SessionState.Established) {
        answeredAt = performance.now();
        this.#playRemoteAudio(session);
        this.#watchIce(session);
        this.#events.onSessionEstablished(session);
      }
      if (state === SessionState.Terminated) {
        this.#sessions.delete(session);
        if (this.#isRetired) this.retire().catch(() => {});
      }
      if (state !== SessionState.Terminating && state !== SessionState.Terminated) return;
      if (hasEnded) return;
      hasEnded = true;
      // The library changes the state first and then hands out the response that says why.
      queueMicrotask(() => {
        if (isTakenElsewhere) this.#events.onSessionTakenElsewhere(session);
        else this.#events.onSessionEnded(session);
      });
    });
  }

  #playRemoteAudio(session: SipSession): void {
    const handler = session.sessionDescriptionHandler;
    const element = this.#events.getRemoteAudio(session);
    if (!(handler instanceof Web.SessionDescriptionHandler) || !element) return;
    if (element.srcObject === handler.remoteMediaStream) return;
    element.srcObject = handler.remoteMediaStream;
    element.play().catch((error: unknown) => callLogger.warn('Could not play the remote audio', error));
  }

  /** The listener knows nothing of its session, which it would keep in memory together with the connection. */
  #watchIce(session: SipSession): void {
    getConnection(session)?.addEventListener('iceconnectionstatechange', async () => {
      const isBroken = [...this.#sessions].some(needsIceRestart);
      // The change of network that broke ICE often leaves a half-open socket.
      if (isBroken && (await this.#keepAlive?.check())) this.#restartIce();
    });
  }

  /** A re-INVITE with an ICE restart: after a change of network the old candidates are gone. */
  #restartIce(): void {
    for (const session of this.#sessions) {
      if (!needsIceRestart(session)) continue;
      callLogger.warn('ICE connection lost, restarting ICE');
      const onReject = ({ message }: Core.IncomingResponse) => {
        // The PBX no longer knows the call: its BYE got lost with the socket.
        if (message.statusCode === 481) void hangUp(session);
      };
      session
        .invite({ sessionDescriptionHandlerOptions: ICE_RESTART, requestDelegate: { onReject } })
        .catch((error: unknown) => callLogger.warn('ICE restart failed', error));
    }
  }

  /**
   * A call that the PBX gave up during an outage would go on ringing: the CANCEL or the final response got lost with
   * the socket. An OPTIONS in its early dialog, which changes nothing, is then answered with a 481.
   */
  #endForgottenCalls(): void {
    const core = this.#userAgent.userAgentCore;
    const early = [...core.dialogs.values()].filter((dialog) => dialog.early);
    for (const session of this.#sessions) {
      const dialog = early.find(({ callId }) => callId === session.request.callId);
      if (!dialog) continue;
      const onReject = ({ message }: Core.IncomingResponse) => {
        if (message.statusCode !== 481 || session.state === SessionState.Established) return;
        callLogger.warn('The PBX no longer knows the ringing call, ending it');
        void hangUp(session);
        // A CANCEL gets no 487 then, which would end the session.
        this.#sessions.delete(session);
      };
      core.request(dialog.createOutgoingRequestMessage('OPTIONS'), { onReject });
    }
  }

  /** A closing page can't wait for responses, but BYE and un-REGISTER still go out. */
  #onPageHide = ({ persisted }: PageTransitionEvent): void => {
    if (persisted) return;
    for (const session of this.#sessions) void hangUp(session);
    void this.unregister();
  };
}

/** The library answers 416 to a scheme that it doesn't support, but fails over one that it can't even read. */
function refuseUnknownSchemes({ userAgentCore: core }: UserAgent): void {
  const receive = core.receiveIncomingRequestFromTransport.bind(core);
  core.receiveIncomingRequestFromTransport = (request) => {
    if (request.ruri) receive(request);
    else core.replyStateless(request, { statusCode: 416 });
  };
}

/** A long header may go on in the next line. */
const FOLDING = /\r\n[ \t]+/g;
const PARTY = /^((?:From|To|f|t) *: *)(.*)/gim;

/**
 * The library drops a message with a party that it can't read, such as `<tel:+4940555123>` or `Jörg <sip:…>`, and with
 * an INVITE its caller.
 */
function readEveryParty({ transport }: UserAgent): void {
  const receive = transport.onMessage;
  transport.onMessage = (message) =>
    receive?.(
      message
        .replace(FOLDING, ' ')
        .replace(PARTY, (line: string, header: string, party: string) =>
          Grammar.nameAddrHeaderParse(party) ? line : header + toReadableParty(party),
        ),
    );
}

function toReadableParty(party: string): string {
  const [, name = ''] = /^"?([^"\\<]*).*</.exec(party) ?? [];
  const [, user = 'anonymous'] = /(?:^|<)[a-z][\w+.-]*:([^@;>]+)/i.exec(party) ?? [];
  const [tag = ''] = /; *tag=[^;\s]+/i.exec(party) ?? [];
  return `"${name.trim()}" <sip:${encodeURIComponent(user)}@other.invalid>${tag}`;
}

const getConnection = ({ sessionDescriptionHandler: handler }: SipSession) =>
  handler instanceof Web.SessionDescriptionHandler ? handler.peerConnection : undefined;

function needsIceRestart(session: SipSession): boolean {
  const state = getConnection(session)?.iceConnectionState;
  return session.state === SessionState.Established && (state === 'disconnected' || state === 'failed');
}
