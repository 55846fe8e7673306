import { type Core, Inviter, SessionState, TransportState } from 'sip.js';
import { callLogger } from '@/renderer/core/logging';
import { within } from '@/renderer/core/waiting';
import type { SipSession } from './sipHeaders';

/** By then the PBX has given the call up by itself. */
const RECONNECT_LIMIT_MS = 60_000;

const isOpen = ({ state }: SipSession) =>
  state !== SessionState.Terminating && state !== SessionState.Terminated;

/** Sends BYE, CANCEL or a refusal, whichever fits the session's state. */
export async function hangUp(session: SipSession): Promise<void> {
  if (session.state === SessionState.Established) await session.bye();
  else if (isOpen(session)) await (session instanceof Inviter ? session.cancel() : session.reject());
}

/** Hangs up as soon as there is a socket to send on. The open session keeps its user agent reconnecting. */
export async function hangUpWhenConnected(session: SipSession): Promise<void> {
  const { transport } = session.userAgent;
  if (isOpen(session) && !transport.isConnected()) {
    callLogger.info('The socket is down, deferring the hang-up until it is back');
    let onChange = (_state: TransportState) => {};
    const reconnected = new Promise<void>((resolve) => {
      onChange = (state) => state === TransportState.Connected && resolve();
    });
    transport.stateChange.addListener(onChange);
    await within(RECONNECT_LIMIT_MS, reconnected, () => {});
    transport.stateChange.removeListener(onChange);
  }
  await hangUp(session);
}

/**
 * Makes sure that an INVITE doesn't outlive its session. The library answers a digest challenge with a new
 * INVITE even after a CANCEL, and sends no CANCEL when it ends a session over unusable early media.
 */
export function cancelWithSession(inviter: Inviter, invite: Core.OutgoingInviteRequest): void {
  const { delegate } = invite;
  let cancelledCseq: number | undefined;
  /** The library sends the CANCEL only while the INVITE has a provisional response and no final one. */
  const cancelIfEnded = () => {
    if (isOpen(inviter) || cancelledCseq === invite.message.cseq) return;
    cancelledCseq = invite.message.cseq;
    invite.cancel();
  };
  inviter.stateChange.addListener((state) => {
    if (state === SessionState.Terminating) cancelledCseq = invite.message.cseq;
    else cancelIfEnded();
  });
  invite.delegate = {
    ...delegate,
    onTrying(response) {
      cancelIfEnded();
      delegate?.onTrying?.(response);
    },
    onProgress(response) {
      cancelIfEnded();
      delegate?.onProgress?.(response);
    },
    onAccept(response) {
      if (inviter.state !== SessionState.Terminated) return delegate?.onAccept?.(response);
      // The 200 has crossed the CANCEL.
      response.ack();
      response.session.bye();
    },
  };
}
