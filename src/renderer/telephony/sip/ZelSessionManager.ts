/*
 * Keeps the app registered with the PBX under the user's extension and translates between SIP
 * sessions and the app's call events. The registration creates a client from the current
 * credentials and is started anew when these change; network, visibility and power events make it
 * reconnect or suspend. Sessions in both directions are entered in one map by SIP Call-ID, which
 * gives a call the same id in all its events and tells its own session from a duplicate. Later
 * events are passed on for registered sessions alone, and the entry goes when the call ends or is
 * taken elsewhere.
 */
import { type Invitation, Inviter, type LogConnector } from 'sip.js';
import { callLogger } from '@/renderer/core/logging';
import { extractDialableCharacters, isDialableInput } from '@/renderer/core/numbers/phoneNumbers';
import { PlatformBridge } from '@/renderer/core/platform';
import type { AppExtension } from '@/renderer/store';
import type {
  AudioCaptureConstraints,
  CallEvent,
  CallStore,
  SessionManager,
  SessionManagerCallbacks,
} from '../contracts';
import { createIdentityHeaders } from './identityHeaders';
import { type CallResponseHandlers, SipClient } from './SipClient';
import { SipRegistration } from './SipRegistration';
import {
  createSessionIdHeader,
  getSessionId,
  getSipCallId,
  type SipSession,
  splitToDisplayName,
} from './sipHeaders';
import { createUserAgentText } from './userAgentText';

/**
 * A change in one of these needs a new registration; other fields of the extension can change
 * without disturbing the connection.
 */
const credentialFields = ['username', 'password', 'sipServer', 'sipServerWebsocketUrl'] as const;

/** A number may be written in groups and carry parameters, as in `sip:+49(40)555-123;cpc=ordinary@…`. */
function readNumber(user = ''): string {
  // Cuts off the parameters, which leaves `+49(40)555-123` of the example. Only dialable input is
  // then reduced to its dialable characters; other text is returned as it stands.
  const [number = ''] = user.split(';');
  return isDialableInput(number) ? (extractDialableCharacters(number) ?? '') : number;
}

/**
 * Two missing extensions count as equal, since each field is `undefined` on both sides. Signing in
 * or out shows as a change as soon as one of the fields has a value.
 */
const hasAppExtensionChanged = (previous: AppExtension | null, next: AppExtension | null): boolean =>
  credentialFields.some((field) => previous?.[field] !== next?.[field]);

/** Connects the app with the user's extension on the PBX and carries its calls. */
export class ZelSessionManager implements SessionManager {
  readonly #callbacks: SessionManagerCallbacks;
  readonly #store: CallStore;
  /**
   * The credentials last seen in the store, kept to tell a real change from the store's other
   * updates.
   */
  #credentials: AppExtension | null;
  readonly #registration: SipRegistration;
  /** By SIP Call-ID. A second session with the same one isn't the call's own, and its end isn't the call's. */
  readonly #calls = new Map<string, { callId: string; session: SipSession }>();
  readonly #unsubscribers: (() => void)[];

  constructor(callbacks: SessionManagerCallbacks, store: CallStore) {
    this.#callbacks = callbacks;
    this.#store = store;
    this.#credentials = store.getState().extensions.appExtension;
    this.#registration = new SipRegistration({
      onStatus: (status) => callbacks.onConnectionStatus(status),
      createClient: (credentials, events) =>
        new SipClient({
          credentials,
          userAgentText: createUserAgentText(PlatformBridge),
          log: logConnector,
          events: {
            ...events,
            // Not awaited by the client, so `#onInvitation` has to catch its own errors.
            onInvitation: (invitation) => void this.#onInvitation(invitation),
            onSessionEstablished: (session) => this.#onSessionEstablished(session),
            onSessionEnded: (session) => this.#onSessionEnded(session),
            onSessionTakenElsewhere: (session) => this.#onSessionTakenElsewhere(session),
            getRemoteAudio: (session) => this.#getRemoteAudio(session),
          },
        }),
    });
    void this.#registration.start(this.#credentials);

    const reconnect = () => void this.forceReconnect();
    // The event fires on hiding as well, when there is no reason to reconnect.
    const reconnectWhenVisible = () => {
      if (!document.hidden) reconnect();
    };
    window.addEventListener('online', reconnect);
    document.addEventListener('visibilitychange', reconnectWhenVisible);
    // Holds one undo function for each listener added here, so a new listener needs its entry for
    // `cleanup` to remove it.
    this.#unsubscribers = [
      () => window.removeEventListener('online', reconnect),
      () => document.removeEventListener('visibilitychange', reconnectWhenVisible),
      store.subscribe(() => this.#followCredentials()),
      PlatformBridge.onPowerMonitorResume(() => {
        callLogger.info('🔌 Power monitor resumed, forcing reconnect if necessary.');
        reconnect();
      }),
      PlatformBridge.onPowerMonitorSuspend(() => {
        callLogger.info('🔌 Power monitor suspended, shutting down connection.');
        void this.#registration.suspend();
      }),
    ];
  }

  static createCallId(): string {
    return `pbx-${crypto.randomUUID()}`;
  }

  static createSessionId(): string {
    return `rez-${crypto.randomUUID()}`;
  }

  getDeviceId(): string {
    return this.#credentials?.username ?? 'unknown';
  }

  async forceReconnect(): Promise<void> {
    this.#registration.forceReconnect();
  }

  async cleanup(): Promise<void> {
    // Listeners go first, or an event during the disposal could start the connection again.
    for (const unsubscribe of this.#unsubscribers) unsubscribe();
    await this.#registration.dispose();
  }

  async rejectCall(_callId: string, sipSession?: Invitation, statusCode = 603): Promise<void> {
    // Without a session there is nothing to answer, and an outgoing call can't be rejected by the
    // side that placed it.
    if (!sipSession || sipSession instanceof Inviter) return;
    await sipSession.reject({
      statusCode,
      extraHeaders: [createSessionIdHeader(getSessionId(sipSession))],
    });
  }

  /** Sends the INVITE. `onCreated` gets the session before that, so that the user can hang up at any time. */
  async dial(
    callEvent: CallEvent,
    constraints: AudioCaptureConstraints,
    responses: CallResponseHandlers,
    onCreated: (session: Inviter) => void,
  ): Promise<void> {
    callLogger.info('dial called.');
    const { callId, sessionId, remotePhoneNumber, phoneId, targetChannelId } = callEvent;
    const { client } = this.#registration;
    // These checks throw before a session exists, so a failed one leaves no entry in the map and
    // `onCreated` isn't called. The pattern takes `+4940123` and `*21#` but refuses `+49 40`,
    // because spaces must already be gone.
    if (!client) throw new Error('Session manager not initialized.');
    if (!remotePhoneNumber) throw new Error('Tried to dial empty number');
    if (!/^[\d*#+]+$/.test(remotePhoneNumber)) {
      throw new Error('Tried to dial number containing characters other then digits, `*`, `#` or `+`');
    }
    const sipServer = this.#credentials?.sipServer;
    if (!sipServer) throw new Error('Sip server is required');
    await client.invite({
      number: remotePhoneNumber,
      extraHeaders: [
        ...createIdentityHeaders({ phoneId, channelId: targetChannelId, sipServer }),
        createSessionIdHeader(sessionId),
      ],
      constraints,
      responses,
      onCreated: (session) => {
        // Entered before `onCreated` runs: an event of this session is dropped unless the map
        // knows it, and its call events take their `callId` from here.
        this.#calls.set(getSipCallId(session), { callId, session });
        onCreated(session);
      },
    });
  }

  /**
   * Runs on each store update, whatever changed. The new value is kept even if the compared fields
   * are equal, and the registration is restarted only if they differ.
   */
  #followCredentials(): void {
    const previous = this.#credentials;
    this.#credentials = this.#store.getState().extensions.appExtension;
    if (!hasAppExtensionChanged(previous, this.#credentials)) return;
    callLogger.info('App extension changed, starting new session manager.');
    void this.#registration.start(this.#credentials);
  }

  async #onInvitation(invitation: Invitation): Promise<void> {
    try {
      const sipCallId = getSipCallId(invitation);
      // Built before the entry is made: for a new call this creates the `callId` that the entry
      // then preserves. A second invitation with the same Call-ID gets the first one's `callId`
      // and doesn't replace its session.
      const callEvent = this.#createCallEvent(invitation);
      if (!this.#calls.has(sipCallId)) {
        this.#calls.set(sipCallId, { callId: callEvent.callId, session: invitation });
      }
      // Awaited so that a failure in the app's handler also ends in the log below.
      await this.#callbacks.onCallReceived(callEvent, invitation);
    } catch (error) {
      callLogger.error('Could not take an incoming call', error);
    }
  }

  #onSessionEstablished(session: SipSession): void {
    callLogger.info('onCallAnswered called.');
    if (this.#isOwnSession(session)) this.#callbacks.onCallAccepted(this.#createCallEvent(session));
  }

  #onSessionEnded(session: SipSession): void {
    callLogger.info('onCallHangup called.');
    if (!this.#isOwnSession(session)) return;
    // The event has to be built before the entry is deleted, or it would carry a freshly made
    // `callId` that no call in the app has.
    this.#callbacks.onCallTerminated(this.#createCallEvent(session));
    this.#calls.delete(getSipCallId(session));
  }

  #onSessionTakenElsewhere(session: SipSession): void {
    callLogger.info('The call was answered on another device.');
    if (!this.#isOwnSession(session)) return;
    // The PBX doesn't say which one it was.
    this.#callbacks.onCallAccepted({ ...this.#createCallEvent(session), deviceId: '' });
    // Once the entry is gone, the end of this session is no longer reported, so the call isn't
    // also announced as terminated.
    this.#calls.delete(getSipCallId(session));
  }

  /**
   * Compares the session object and not just the Call-ID, because a duplicate shares the ID.
   */
  #isOwnSession(session: SipSession): boolean {
    return this.#calls.get(session.request.getHeader('Call-Id') ?? '')?.session === session;
  }

  /**
   * Reads the call from the headers of the session's first request. For an incoming call the `To`
   * display name carries the dialled number and the channel; an outgoing one has its target in the
   * `To` address and no channel.
   */
  #createCallEvent(session: SipSession): CallEvent {
    const { request } = session;
    const sipCallId = getSipCallId(session);
    const isOutgoing = session instanceof Inviter;
    const dialled = splitToDisplayName(request.to.displayName);
    const deviceId = this.getDeviceId();
    return {
      callId: this.#calls.get(sipCallId)?.callId ?? ZelSessionManager.createCallId(),
      sessionId: getSessionId(session),
      direction: isOutgoing ? 'OUTGOING' : 'INCOMING',
      remotePhoneNumber: readNumber(request.from.uri.user),
      onPhoneNumber: isOutgoing ? (request.to.uri.user ?? '') : dialled.number,
      targetChannelId: isOutgoing ? undefined : dialled.channelId,
      deviceId,
      phoneId: deviceId,
      preferredContact: null,
      sipCallId,
    };
  }

  /**
   * Finds the audio element by the session id in the header. A missing id or a failed lookup gives
   * `null` and a warning, so the error doesn't reach the SIP client.
   */
  #getRemoteAudio(session: SipSession): HTMLAudioElement | null {
    const sessionId = session.request.getHeader('X-Client-Correlation-Id');
    if (!sessionId) {
      callLogger.warn('No session id found for session', session.id);
      return null;
    }
    try {
      return this.#callbacks.getAudioMedia(sessionId);
    } catch (error) {
      callLogger.warn('No audio media found for session', sessionId, error);
      return null;
    }
  }
}

/** Debug lines of the SIP library stay out of the log. */
const logConnector: LogConnector = (level, category, label, content) => {
  if (level === 'debug') return;
  // With category `sip.Transport` and label `a` the line begins `[sip.Transport] [a] `; without a
  // label the second bracket is left out.
  callLogger[level](`[${category}] ${label ? `[${label}] ` : ''}${content}`);
};
