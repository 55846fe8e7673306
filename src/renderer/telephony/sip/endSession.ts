import { type Core, Inviter, SessionState, type UserAgent } from 'sip.js';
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

/** From the loss of a user agent's socket until it has registered again: only then does the PBX know the new one. */
const outages = new WeakMap<UserAgent, { isOver: Promise<void>; end: () => void }>();

export function beginOutage(userAgent: UserAgent): void {
  if (outages.has(userAgent)) return;
  let end = () => {};
  const isOver = new Promise<void>((resolve) => {
    end = resolve;
  });
  outages.set(userAgent, { isOver, end });
}

export function endOutage(userAgent: UserAgent): void {
  outages.get(userAgent)?.end();
  outages.delete(userAgent);
}

export const isInOutage = ({ userAgent }: SipSession): boolean => outages.has(userAgent);

/** Hangs up as soon as the PBX can be reached. Meanwhile the open session keeps its user agent reconnecting. */
export async function hangUpWhenConnected(session: SipSession): Promise<void> {
  const outage = outages.get(session.userAgent);
  if (outage && isOpen(session)) {
    callLogger.info('The socket is down, deferring the hang-up until it is back');
    await within(RECONNECT_LIMIT_MS, outage.isOver, () => {});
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
