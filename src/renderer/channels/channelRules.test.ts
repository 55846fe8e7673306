/*
 * Checks the rules behind the channel views without rendering: member order and filters, analytics
 * values, follow-up state, document schemas, caller ids and extension names. The member tests
 * share one set of webusers and member infos, so changing a fixture shifts several expected
 * results at once. Fixtures pass through the real document schemas where there is one for them.
 */
import { expect, test } from 'vitest';
import { splitExtensionUsername } from '@/renderer/core/api/channelsApi';
import { ChannelDocumentSchema, WebuserDocumentSchema } from '@/renderer/data';
import { decorateChannel, getFollowUpState } from '@/renderer/store';
import {
  memberMatchesStatusFilter,
  toggleMemberStatusFilter,
  toMemberFilters,
} from './availability/memberFilter';
import { buildMemberRows, countAvailableMembers } from './availability/memberRows';
import { buildCallerIdOptions } from './settings/phoneCallerIds';
import { formatAnalyticsPercentage, isAnalyticsTargetAchieved } from './statistics/analyticsValues';

/**
 * Splits a full name at the space and parses it as a document; invalid fields throw here, which a
 * later test relies on. The id is added after parsing.
 */
const webuser = (id: string, name: string, fields: object = {}) => {
  const [firstName, lastName] = name.split(' ');
  return { ...WebuserDocumentSchema.parse({ firstName, lastName, ...fields }), id };
};
/**
 * The status is ONLINE for everyone, which matters when the classic PBX is assumed and this field
 * is read.
 */
const memberInfo = (id: string, dialedIn: boolean) => ({
  id,
  webuserId: id,
  accountId: '1',
  status: 'ONLINE',
  dialedIn,
});

const webusers = [
  webuser('w1', 'Zoe Young', { zelPbxStatus: 'ONLINE' }),
  webuser('w2', 'Ben Adler', { zelPbxStatus: 'PERSONALLY_NOT_AVAILABLE' }),
  webuser('w3', 'Anna Berg', { zelPbxStatus: 'ONLINE' }),
  webuser('w4', 'Aaron Aal'),
];
/**
 * Given in reverse, so the order expected below comes from sorting. w1 and w4 are dialed out, and
 * w9 has no webuser.
 */
const memberInfos = ['w4', 'w3', 'w2', 'w1', 'w9'].map((id) => memberInfo(id, id !== 'w1' && id !== 'w4'));
const rows = (sortContactsBy?: 'LAST_NAME') =>
  buildMemberRows(memberInfos, webusers, { webUserId: 'w1', avatarUrl: null, sortContactsBy }, true);

test('members stand with the user first, then dialed in before out, then by name', () => {
  // w1 leads as the user despite being dialed out; Anna precedes Ben; Aaron comes last although
  // his name would sort first, since he is dialed out.
  expect(rows().map(({ id }) => id)).toEqual(['w1', 'w3', 'w2', 'w4']);
  // By last name, Adler now precedes Berg; the ranks of w1 and w4 are unaffected.
  expect(rows('LAST_NAME').map(({ id }) => id)).toEqual(['w1', 'w2', 'w3', 'w4']);
});

test('the filter counts who is available in this channel only; the tab does not', () => {
  const find = (id: string) => webusers.find((each) => each.id === id);
  // Matches w3, who is online, and w2, whose personal absence counts as online here. w1 is online
  // but dialed out.
  expect(rows().filter((row) => memberMatchesStatusFilter(row, ['ONLINE']))).toHaveLength(2);
  // Only w3 is left, as w2 isn't strictly ONLINE.
  expect(countAvailableMembers(memberInfos, find, true)).toBe(1);
  // Now the member info's own status counts, so w2 and w3 both qualify; w9 is dialed in too, but
  // is no known colleague.
  expect(countAvailableMembers(memberInfos, find, false)).toBe(2);
});

// Covers replacing ALL, adding, returning to ALL, removing the last filter, and a stored value
// that isn't an array.
test.each([
  ['ONLINE', ['ALL'], ['ONLINE']],
  ['DND', ['ONLINE'], ['ONLINE', 'DND']],
  ['ALL', ['ONLINE', 'DND'], ['ALL']],
  ['DND', ['DND'], ['ALL']],
  ['DND', { damaged: true }, ['DND']],
] as const)('the filter %s over %j gives %j', (value, stored, expected) => {
  // The stored value is cleaned first, as in the tab: the damaged object becomes ['ALL'], which
  // choosing DND then replaces.
  expect(toggleMemberStatusFilter(value, toMemberFilters(stored))).toEqual(expected);
});

// A duration must not exceed its target and is given in thousandths of the target's unit: 20,000
// meets 20, 20,001 doesn't. A percentage must reach its target. Without a value or a target
// nothing is achieved.
test.each([
  ['duration', 20_000, 20, true],
  ['duration', 20_001, 20, false],
  ['percentage', 85, 85, true],
  ['percentage', 84.9, 85, false],
  ['duration', null, 20, false],
  ['percentage', 50, null, false],
] as const)('a %s of %s meets the target %s: %s', (kind, value, target, isAchieved) => {
  expect(isAnalyticsTargetAchieved({ value, target }, kind)).toBe(isAchieved);
});

test('percentages are rounded down and end at 100', () => {
  // 99.9 must not pass for a full 100%, and a real 0 stays distinct from a missing value, shown as
  // a dash.
  expect([99.9, 100.4, 0, null].map(formatAnalyticsPercentage)).toEqual(['99%', '100%', '0%', '-']);
});

test.each([
  ['FOLLOW_UP', undefined, true],
  ['RINGING', 'INCOMING', false],
  ['BUSY', undefined, false],
  ['BUSY', 'OUTGOING', true],
])('a follow-up with the status %s and a call %s is shown: %s', (zelPbxStatus, direction, isVisible) => {
  // The follow-up is active in each case, so the outcome depends on presence and call direction
  // alone.
  const agent = webuser('w1', 'Zoe Young', { zelPbxStatus, followUp: { isActive: true } });
  expect(getFollowUpState(agent, direction).isVisible).toBe(isVisible);
});

test('a call list with a follow-up time is read; a colleague with an unknown presence is not', () => {
  // The smallest case of interest: no name, no members and a follow-up time of 0, which must not
  // be taken for missing.
  const callList = { name: null, type: 'private', members: [], followUpTime: 0 };
  expect(ChannelDocumentSchema.safeParse(callList).success).toBe(true);
  expect(() => webuser('w1', 'Zoe Young', { zelPbxStatus: 'ASLEEP' })).toThrow();
});

test('a phone offers its own caller id first, and names a number by its alias, else by its shared channel', () => {
  const document = {
    name: 'Sales',
    type: 'acd',
    followUpTime: 0,
    members: [],
    phoneNumbers: ['494012345679', '494012345678'],
  };
  const channels = [decorateChannel({ ...ChannelDocumentSchema.parse(document), id: 'sales' })];
  // The document lists the number ending in 679 first, yet 678 is expected before it. Both belong
  // to Sales, but the alias Fax takes precedence for the one that has it.
  expect(buildCallerIdOptions(channels, { '+494012345679': 'Fax' }, { callerId: '+49301234567' })).toEqual([
    { value: '+49301234567' },
    { value: 'anonymous' },
    { value: 'custom' },
    { value: '+494012345678', optionalLabel: 'Sales' },
    { value: '+494012345679', optionalLabel: 'Fax' },
  ]);
});

test('only a name with one letter and a number behind it is an extension', () => {
  // Leading digits are cut off, so '1234e5' and plain 'e5' give the same id. '1234e' lacks the
  // number, '1234' the letter, and '1e2e3' has the letter twice.
  const ids = ['1234e5', 'e5', '1234e', '1234', '1e2e3'].map(
    (name) => splitExtensionUsername(name, 'e')?.extensionId,
  );
  expect(ids).toEqual(['e5', 'e5', undefined, undefined, undefined]);
});
