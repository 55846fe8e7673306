import type { Invitation, Inviter } from 'sip.js';

/** Binds a SIP call to its inbox event. Names are compared without regard to case. */
const SESSION_ID_HEADER = 'X-Client-Correlation-ID';

export type SipSession = Invitation | Inviter;

export const createSessionIdHeader = (sessionId: string) => `${SESSION_ID_HEADER}: ${sessionId}`;

function getRequiredHeader({ request }: SipSession, name: string): string {
  const value = request.getHeader(name);
  if (!value) throw new Error(`${name} header is missing in the request.`);
  return value;
}

export const getSipCallId = (session: SipSession) => getRequiredHeader(session, 'Call-Id');
export const getSessionId = (session: SipSession) => getRequiredHeader(session, 'X-Client-Correlation-Id');

const isUuid = (text: string) => /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/i.test(text);

/**
 * The PBX writes the dialled own number and the channel of an incoming call into the display name of `To`,
 * joined by "_"; a lone UUID is a channel.
 */
export function splitToDisplayName(displayName: string | undefined): { number: string; channelId: string } {
  const [first = '', second] = displayName?.split('_') ?? [];
  if (second === undefined && isUuid(first)) return { number: '', channelId: first };
  return { number: first, channelId: second ?? '' };
}

/** Whether a CANCEL or BYE comes since another device has the call, by its Reason header (RFC 3326). */
export const isAnsweredElsewhere = (reason = ''): boolean => /\bSIP *;[^,]*\bcause *= *200\b/i.test(reason);
