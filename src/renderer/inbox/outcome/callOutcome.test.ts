/*
 * Checks the label and the status text of a call side by side, as translated. The rows override
 * fields of the fixture's call, which left alone is a missed incoming one.
 */
import { expect, test } from 'vitest';
import { Timestamp } from '@/renderer/data';
import { createInboxEvent } from '@/renderer/workers/inbox/inboxFixtures';
import { getCallStatusText, getInboxEventLabel } from './callOutcome';

const forwardedTo = (type: 'VOICEMAIL' | 'ANNOUNCEMENT' | 'CHANNEL') => ({
  forwardingInfo: { type, target: '' },
});

// Two rows pin down an order of precedence: with establishedAt set, BUSY_HERE still reads as
// connected, and REQUEST_TIMOUT, which has no text of its own, falls back to the state REJECTED,
// while DECLINED beats that same state.
test.each([
  [{}, 'Missed call', 'missed'],
  [forwardedTo('VOICEMAIL'), 'Voicemail', 'missed'],
  [forwardedTo('ANNOUNCEMENT'), 'Missed call', 'missed'],
  [forwardedTo('CHANNEL'), 'Forwarded call', 'forwarded'],
  [{ direction: 'OUTGOING' }, 'Outgoing call', 'cancelled'],
  [{ direction: 'OUTGOING', terminatedReason: null }, 'Outgoing call', 'cancelled'],
  [{ terminatedReason: 'ACCEPTED_ELSEWHERE' }, 'Incoming call', 'answered elsewhere'],
  [{ state: 'REJECTED', terminatedReason: 'DECLINED' }, 'Incoming call', 'declined'],
  [{ state: 'REJECTED', terminatedReason: 'REQUEST_TIMOUT' }, 'Incoming call', 'rejected'],
  [
    { state: 'FINISHED', terminatedReason: 'BUSY_HERE', establishedAt: Timestamp.now() },
    'Incoming call',
    'call connected',
  ],
  [{ state: 'RINGING', terminatedReason: null }, 'Incoming call', 'Ringing'],
  [{ direction: 'OUTGOING', state: 'RINGING', terminatedReason: null }, 'Outgoing call', 'Connecting…'],
] as const)('a missed call but for %j is a "%s", %s', (call, label, status) => {
  const event = createInboxEvent('a', { call });
  expect([getInboxEventLabel(event), getCallStatusText(event.call)]).toEqual([label, status]);
});
