/*
 * Checks the texts that travel in SIP headers, in both directions: the called line and the Reason
 * are parsed, the identity lines are built. Each table row is one test.
 */
import { expect, test } from 'vitest';
import { createIdentityHeaders } from './identityHeaders';
import { isAnsweredElsewhere, splitToDisplayName } from './sipHeaders';

/**
 * Has the shape of a UUID, which makes a lone part count as the channel instead of the number.
 */
const CHANNEL = '0b7c7f3e-5d0c-4d7e-9a41-2f7f0d1c9e10';

// A leading "_" gives an empty first part and a second one, so that row gets its channel without
// the UUID check.
test.each([
  [`4940123_${CHANNEL}`, '4940123', CHANNEL],
  ['4940123_own-w101', '4940123', 'own-w101'],
  [CHANNEL, '', CHANNEL],
  ['4940123', '4940123', ''],
  [`_${CHANNEL}`, '', CHANNEL],
  ['', '', ''],
  [undefined, '', ''],
])('the called line of %s', (displayName, number, channelId) => {
  expect(splitToDisplayName(displayName)).toEqual({ number, channelId });
});

// The sender number loses its "+" in the URI. A withheld, empty or missing number gives the user
// "anonymous" and puts the privacy line first.
test.each([
  ['+4940123', ['P-Preferred-Identity: "sales" <sip:4940123@pbx.test>']],
  ['anonymous', ['privacy: id', 'P-Preferred-Identity: "sales" <sip:anonymous@pbx.test>']],
  ['Suppressed', ['privacy: id', 'P-Preferred-Identity: "sales" <sip:anonymous@pbx.test>']],
  ['', ['privacy: id', 'P-Preferred-Identity: "sales" <sip:anonymous@pbx.test>']],
  [undefined, ['privacy: id', 'P-Preferred-Identity: "sales" <sip:anonymous@pbx.test>']],
])('what the called party may see when the sender number is %s', (phoneId, headers) => {
  expect(createIdentityHeaders({ phoneId, channelId: 'sales', sipServer: 'pbx.test' })).toEqual(headers);
});

test.each([
  ['SIP;cause=200;text="Call completed elsewhere"', true],
  ['Q.850;cause=26, SIP ;text="Elsewhere" ;cause=200', true],
  ['SIP;cause=603;text="Decline"', false],
  ['SIP;cause=487, Q.850;cause=200', false],
  [undefined, false],
])('the Reason %s says that another device has the call: %s', (reason, isElsewhere) => {
  expect(isAnsweredElsewhere(reason)).toBe(isElsewhere);
});
