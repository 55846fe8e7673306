/*
 * Checks the plain rules behind channels, sender numbers, favourites, CRM records and
 * integrations, and the lookup cache of phone numbers. Functions from the store's index get small
 * literal values and have their results compared, with no store or rendering involved. The cache
 * test differs: `contactsIdDb` keeps its entries between calls, so the steps there depend on their
 * order.
 */
import { expect, test, vi } from 'vitest';
import { contactsIdDb } from '@/renderer/core/crm/contactsIdDb';
import {
  type ConnectedIntegration,
  ConnectedIntegrationSchema,
  SupportedIntegrationSchema,
} from '@/renderer/data';
import { BUILTIN_INTEGRATION_CATALOGUE } from '@/renderer/data/integrationCatalogue';
import {
  type Channel,
  callerIdOptions,
  channelEmoji,
  decorateChannel,
  type Favorite,
  favoriteComparator,
  findFavorite,
  groupCallerIdOptions,
  type IntegrationEntity,
  mergeEntities,
  type Phone,
  resolveSenderNumber,
  sameEntitySet,
  senderNumberOptions,
  visibleIntegrations,
} from '..';

/**
 * `fields` is spread last, so a test overrides just what it cares about. The object passes through
 * `decorateChannel` because the code under test calls methods such as `getName`, which the literal
 * lacks.
 */
const channel = (id: string, fields: Partial<Channel> = {}): Channel =>
  decorateChannel({
    id,
    name: id,
    type: 'acd',
    channelType: 'shared',
    followUpTime: 0,
    unresolvedCalls: 0,
    phoneNumbers: [],
    members: ['w1'],
    ...fields,
  } as Channel);

test('a channel has the same emoji everywhere', () => {
  expect(channelEmoji('', 'abc')).toBe('📒');
  expect(channelEmoji('Support', 'abc123')).toBe('🚀');
});

test('names of channels that have none', () => {
  // An empty and a null name both need a fallback, and the channel's type decides which. The
  // personal channel gets its fixed name even though the builder named it c2.
  const names = [
    channel('c1', { type: 'private', name: '' }),
    channel('c2', { channelType: 'personal' }),
    channel('c3', { name: null }),
  ].map((each) => each.getName());
  expect(names).toEqual(['Call list', 'Personal Channel', 'Unknown']);
});

test('the sender number comes from the channel on the zel PBX and from the phone on the classic one', () => {
  const channels = [
    channel('shared', { senderNumbers: { w1: '493011111111' } }),
    channel('other', { senderNumbers: { w2: '493022222222' } }),
    channel('mine', { channelType: 'personal', senderNumbers: { w1: 'suppressed' } }),
  ];
  const phones = [{ id: 'p1', callerId: '+493033333333' }] as Phone[];
  const settings = { selectedPhoneId: 'p1' };
  expect(resolveSenderNumber('shared', channels, 'w1', true, settings, phones)).toBe('+493011111111');
  // Only w2 has a number in this channel, and on the zel PBX the phone's caller id doesn't step in
  // for w1.
  expect(resolveSenderNumber('other', channels, 'w1', true, settings, phones)).toBeUndefined();
  expect(resolveSenderNumber('shared', channels, 'w1', false, settings, phones)).toBe('+493033333333');
  // `mine` is last in the input but personal, so it leads; `other` drops out because it has no
  // number for w1.
  expect(senderNumberOptions(channels, 'DE', 'w1').map(({ id, displayValue }) => [id, displayValue])).toEqual(
    [
      ['mine', 'Suppressed'],
      ['shared', '030 11111111'],
    ],
  );
});

test('caller ids are offered in two groups, the second only when the channel has numbers', () => {
  const groupsOf = (phoneNumbers: string[]) =>
    groupCallerIdOptions(callerIdOptions(channel('c1', { phoneNumbers }), 'DE'), 'Sales').map(({ options }) =>
      options.map(({ displayValue }) => displayValue),
    );
  const own = ['Suppressed', 'Custom caller ID'];
  // Numbers given in descending order come back ascending, as the options sort by their id:
  // 493011111111_c1 precedes 493022222222_c1.
  expect(groupsOf(['493022222222', '493011111111'])).toEqual([own, ['030 11111111', '030 22222222']]);
  expect(groupsOf([])).toEqual([own]);
});

test('favourites are found with and without the CRM in their id, and sort by the name in use', () => {
  const favorites: Favorite[] = [
    { id: 'f1', integrationName: 'ZOHO', contactId: 'ZOHO_1', displayName: 'Mia Ada' },
    { id: 'f2', integrationName: 'HUBSPOT', contactId: '1', firstName: 'Zoe', lastName: 'Berg' },
  ];
  expect(findFavorite(favorites, 'HUBSPOT', 'HUBSPOT_1')?.id).toBe('f2');
  expect(findFavorite(favorites, 'COPPER', 'COPPER_1')).toBeNull();
  // The order fits f1 being compared by its whole display name, as it has no name parts: Berg
  // precedes Mia Ada, which precedes Zoe.
  expect(favorites.toSorted(favoriteComparator('LAST_NAME')).map(({ id }) => id)).toEqual(['f2', 'f1']);
  expect(favorites.toSorted(favoriteComparator('FIRST_NAME')).map(({ id }) => id)).toEqual(['f1', 'f2']);
});

test('a CRM record counts once, in its logged form', () => {
  const deal: IntegrationEntity = { id: '1', type: 'deals', source: 'HUBSPOT' };
  const logged = { ...deal, logId: 'l1' };
  // Shares id 1 with the deal, so the type has to tell the two apart.
  const company: IntegrationEntity = { ...deal, type: 'companies' };
  expect(mergeEntities([deal, company], [logged], [deal])).toEqual([logged, company]);
  expect(sameEntitySet([deal, company], [company, { ...logged, label: 'Big deal' }])).toBe(true);
  // Equal lengths aren't enough: the repeated company must not hide that the deal is missing.
  expect(sameEntitySet([deal, company], [company, company])).toBe(false);
});

test('every built-in CRM reads like one of the live catalogue', () => {
  for (const integration of BUILTIN_INTEGRATION_CATALOGUE) {
    const { id, ...document } = integration;
    expect(SupportedIntegrationSchema.parse(document)).toEqual(document);
    expect(id).toBe(document.name);
  }
});

test('the settings list what the user may connect, what can do most first', () => {
  const connected = [{ id: 'i1', name: 'COPPER' } as ConnectedIntegration];
  const rowsFor = (isTestAccount: boolean) =>
    visibleIntegrations(BUILTIN_INTEGRATION_CATALOGUE, connected, { isTestAccount }, null).map(
      ({ id }) => id,
    );
  expect(rowsFor(false).slice(0, 6)).toEqual([
    'COPPER',
    'HUBSPOT',
    'PIPEDRIVE',
    'SALESFORCE',
    'ZOHO',
    'ACTIVE_CAMPAIGN',
  ]);
  expect(rowsFor(false)).toHaveLength(52);
  expect(rowsFor(true)).toEqual(expect.arrayContaining(['PARLONA', 'MOCK', 'EMAIL', 'ZENDESK_SELL']));
});

test('looked-up numbers are known for a day, or until the CRMs change', async () => {
  const now = vi.spyOn(Date, 'now').mockReturnValue(0);
  const numbers = ['+491', '+492', '+493'];
  // The lookup of +492 found nobody. It is stored all the same, so only +493 remains to be looked
  // up.
  await contactsIdDb.saveMany(
    new Map([
      ['+491', 'HUBSPOT_1'],
      ['+492', undefined],
    ]),
  );
  expect(await contactsIdDb.getDiff(numbers)).toEqual(['+493']);

  // 25 hours later the first two entries are past their day, while +493, saved at the new time,
  // survives the deletion.
  now.mockReturnValue(25 * 3600 * 1000);
  await contactsIdDb.saveMany(new Map([['+493', undefined]]));
  await contactsIdDb.deleteStaleContacts();
  expect(await contactsIdDb.getDiff(numbers)).toEqual(['+491', '+492']);

  // `reset` leaves the entry in place; the next `deleteStaleContacts` then drops it although it is
  // still fresh.
  contactsIdDb.reset();
  expect(await contactsIdDb.isPhoneNumberMapped('+493')).toBe(true);
  await contactsIdDb.deleteStaleContacts();
  expect(await contactsIdDb.isPhoneNumberMapped('+493')).toBe(false);
});

test("a CRM's key doesn't survive the reading of its connection", () => {
  const stored = { name: 'CLOSE', url: '', key: 'secret', createdAt: { seconds: 1, nanoseconds: 0 } };
  expect(JSON.stringify(ConnectedIntegrationSchema.parse(stored))).not.toContain('secret');
});
