/*
 * Checks the rules of the omnibar that need no rendering: which results are listed and can be
 * reached by key, which number a contact is offered with, which channel and phone a call starts
 * from, and how local lists are searched. The cases are mostly tables, and small builders at the
 * top and between the sections make contacts, channels and options with just the fields a rule
 * looks at. Many of these are cast to the full type, so a rule that starts to read another field
 * needs it added in the builder.
 */
import { expect, test } from 'vitest';
import { buildContactSearchResult } from '@/renderer/contacts/search/buildContactSearchResult';
import { searchLocalDocuments } from '@/renderer/contacts/search/searchLocalDocuments';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { toContact } from '@/renderer/core/crm/toContact';
import type { ChannelDocument, DorixContact } from '@/renderer/data';
import { decorateChannel } from '@/renderer/store';
import { buildOmnibarDetailActions, type DetailCallbacks } from './detail/buildOmnibarDetailActions';
import { resolveDialSender } from './resolveDialSender';
import { resolveOmnibarParams } from './resolveOmnibarParams';
import { composeResults, type ResultSources } from './search/composeResults';
import { pickClassicSenderOption } from './senders/useSenderPhoneOptions';

const number = (e164: string) => ({ e164, localized: e164, type: 'STANDARD', label: 'WORK' });
/**
 * The two default numbers matter only to tests that look at numbers. Whatever is passed as more is
 * spread last and overrides the defaults, as isTeam does for the colleague further down.
 */
const contactOf = (id: string, numbers: string[] = ['+49301', '+49302'], more: object = {}): ContactRecord =>
  toContact({ id, source: 'CRM', name: id, phoneNumbers: numbers.map(number), ...more } as DorixContact);

// ---------- What is listed ----------

const ann = contactOf('Ann');
const ben = contactOf('Ben');
const hitOf = (document: ContactRecord) => ({ document, highlights: [], score: { searchScore: 1 } });
/**
 * Ben is the favourite in each row of the table below, so the rows with a typed text also check
 * that favourites are gone by then.
 */
const favorites = [buildContactSearchResult(ben, [])];

/**
 * Composes results from defaults that stand for an opened omnibar with nothing typed, so a case
 * names only what differs. It returns two views of the same results, because what is seen and what
 * the keys can reach may differ.
 */
function list(sources: Partial<ResultSources>) {
  const results = composeResults({
    searchType: 'default',
    text: '',
    typedNumber: '',
    favorites,
    scopeContacts: [],
    owners: null,
    areHitsOutdated: false,
    isSimilarSearchWanted: false,
    lastUsedNumbers: new Map(),
    ownContactId: 'CRM_Me',
    ...sources,
  });
  // Just the first field of each group is looked at: a typed number appears as its text, a contact
  // by its name.
  const shown = [...results.favoriteGroups, ...results.resultGroups].map(({ fields: [field] }) =>
    field!.type === 'number' ? field!.data : field!.data.contact.name,
  );
  // Follows the linked list from its head. Outdated hits are a case where shown has an entry and
  // walked stays empty.
  const walked: string[] = [];
  for (let node = results.navigation; node; node = node.next) walked.push(node.value.type);
  return { shown, walked };
}
const [CONTACT, NUMBER, SIMILAR] = ['contact-unified', 'number', 'similar-results'];

// The row about oneself works through the default ownContactId "CRM_Me", which belongs to the
// contact "Me" of source CRM. The click2Dial row differs from the plain number row only in the
// search type, and loses the step to similar numbers by it.
test.each<[string, Partial<ResultSources>, { shown: string[]; walked: string[] }]>([
  ['nothing typed: the favourites', {}, { shown: ['Ben'], walked: [CONTACT!] }],
  [
    'a transfer, nothing typed: colleagues below the favourites',
    { searchType: 'addParticipant', scopeContacts: [buildContactSearchResult(ann, [])] },
    { shown: ['Ben', 'Ann'], walked: [CONTACT!, CONTACT!] },
  ],
  [
    'a transfer: never to oneself, though one’s own number is typed',
    { searchType: 'addParticipant', text: '030 1', owners: [contactOf('Me')] },
    { shown: [], walked: [] },
  ],
  ['a name: its hits', { text: 'ann', hits: [hitOf(ann)] }, { shown: ['Ann'], walked: [CONTACT!] }],
  [
    'a new name: the old hits can be seen, but not chosen by a key',
    { text: 'anna', hits: [hitOf(ann)], areHitsOutdated: true },
    { shown: ['Ann'], walked: [] },
  ],
  [
    'a number: the number, and the way to similar ones',
    { text: '030 1' },
    { shown: ['030 1'], walked: [NUMBER!, SIMILAR!] },
  ],
  [
    'a number from another program',
    { text: '030 1', searchType: 'click2Dial' },
    { shown: ['030 1'], walked: [NUMBER!] },
  ],
  [
    'a number that somebody owns: its owner',
    { text: '030 1', owners: [ann] },
    { shown: ['Ann'], walked: [CONTACT!] },
  ],
  [
    'similar numbers',
    { text: '030 1', isSimilarSearchWanted: true, hits: [hitOf(ann)] },
    { shown: ['030 1', 'Ann'], walked: [NUMBER!, CONTACT!] },
  ],
  ['signs without a digit are no number', { text: '+ (' }, { shown: [], walked: [] }],
])('%s', (_case, sources, expected) => {
  expect(list(sources)).toEqual(expected);
});

// The columns are the numbers found by the search, the number used last, the typed digits and the
// expected number. The first two rows also have a last used number, which shows that a found or
// typed number goes before it. The typed "49302" has no plus and still has to match "+49302".
test.each([
  ['the number that was searched for', ['+49302'], '+49303', undefined, '+49302'],
  ['the number that was typed', [], '+49303', '49302', '+49302'],
  ['the number used last', [], '+49303', undefined, '+49303'],
  ['the first number', [], undefined, undefined, '+49301'],
])('a contact is offered with %s', (_case, found, lastUsed, typed, expected) => {
  const contact = contactOf('Ann', ['+49301', '+49302', '+49303']);
  // A highlight carries the whole number in pieces: "+49302" becomes the hit "+493" and the plain
  // text "02". The pieces have to be joined to tell which number was found.
  const highlights = found.map((value) => ({
    path: 'phoneNumbers.localized',
    score: 1,
    texts: [
      { value: value.slice(0, 4), type: 'hit' as const },
      { value: value.slice(4), type: 'text' as const },
    ],
  }));
  const [field] = buildContactSearchResult(contact, highlights, lastUsed, undefined, typed).fields;
  // Three numbers go in and one is displayed, so exactly two have to remain as the others.
  expect(field).toMatchObject({ data: { displayNumber: { e164: expected }, otherNumbers: { length: 2 } } });
});

test('a number that a contact has twice is two actions, each selected by itself', () => {
  const { fields } = buildContactSearchResult(contactOf('Ann', ['+49301', '+49301']), []);
  const context = { channels: [], favorites: [], phoneNumberRegion: 'DE', canCreateContact: true };
  const actions = buildOmnibarDetailActions(fields[0]!, {
    ...context,
    isDialBlocked: () => false,
    callbacks: {} as DetailCallbacks,
  });
  const labels = actions.flatMap(({ section, label }) => (section === 'numbers' ? [label] : []));
  // Comparing the count with the count of distinct labels catches equal labels, which the keyboard
  // selection could not tell apart.
  expect([labels.length, new Set(labels).size]).toEqual([2, 2]);
});

// ---------- Whom it is called from ----------

const channel = (id: string, channelType: string, senderNumber?: string) =>
  decorateChannel({
    id,
    type: 'acd',
    channelType,
    name: id,
    phoneNumbers: [],
    members: [],
    senderNumbers: senderNumber ? { w1: senderNumber } : {},
  } as unknown as ChannelDocument & { id: string });
/**
 * The sender number is stored under the user id "w1" and without a plus, while the expected
 * results below have one.
 */
const personal = channel('own', 'personal', '4940111111');
const shared = channel('sales', 'shared', '4940222222');
/**
 * This option has no phoneId, so resolveDialSender takes its phoneNumber as the sender.
 */
const lineOf = (channelId: string, phoneNumber: string) =>
  ({ id: channelId, channelId, phoneNumber }) as Parameters<typeof resolveDialSender>[0];
const colleague = contactOf('Mats', undefined, { isTeam: true });

// Each case starts from the line of the sales channel. The first meets all conditions for the
// switch to the personal channel, and each later one takes one away: the contact is no colleague,
// the PBX is the classic one, or the personal channel has no number for this user.
test.each([
  ['a colleague from the personal channel', [personal, shared], true, colleague, 'own', '+4940111111', true],
  ['a customer from the chosen channel', [personal, shared], true, ann, 'sales', '+4940222222', false],
  ['a colleague on the classic PBX', [personal, shared], false, colleague, 'sales', '+4940222222', false],
  [
    'a colleague without a number of one’s own',
    [channel('own', 'personal'), shared],
    true,
    colleague,
    'sales',
    '+4940222222',
    false,
  ],
])(
  'calls %s',
  (_case, channels, hasZelPbx, contact, channelId, senderPhoneNumber, autoSwitchedToPersonalChannel) => {
    const sender = resolveDialSender(lineOf('sales', '+4940222222'), channels, hasZelPbx, 'w1', contact);
    expect(sender).toEqual({ channelId, senderPhoneNumber, autoSwitchedToPersonalChannel });
  },
);

// The channel comes from the path unless the query names one. The quiet channel has no sender
// number, so the personal channel is taken instead, while the sender number stays undefined.
test.each([
  ['/main/channels/sales/inbox/dialogs/omnibar', '', 'sales', '+4940222222'],
  ['/main/channels/private/dialogs/omnibar', '', 'own', '+4940111111'],
  ['/main/contacts/dialogs/omnibar', 'channelId=sales&channelPhoneId=anonymous', 'sales', 'anonymous'],
  ['/main/channels/quiet/dialogs/omnibar', '', 'own', undefined],
])('opened on %s with %j it calls from %s', (path, query, channelId, senderPhoneNumber) => {
  const channels = [personal, shared, channel('quiet', 'shared')];
  const account = { webUserId: 'w1', hasZelPbx: true, channels, channelSettings: {} };
  expect(resolveOmnibarParams(new URLSearchParams(query), path, account)).toMatchObject({
    searchType: 'default',
    callStartingPoint: 'Omnibar',
    channelId,
    senderPhoneNumber,
  });
});

// A phone that can't be used gives way to the first enabled one of the same channel, and a channel
// without an enabled phone gives way to another group. The disabled "gone" options come first in
// their groups, so simply taking the first option would fail here.
test.each([
  ['sales', 'mobile', 'sales-mobile'],
  ['sales', 'gone', 'sales-desk'],
  ['closed', 'desk', 'own-desk'],
  [undefined, undefined, 'own-desk'],
])('the phone for channel %s and phone %s is %s', (channelId, phoneId, expected) => {
  const option = (group: string, phone: string, disabled = false) => ({
    id: `${group}-${phone}`,
    phoneId: phone,
    disabled,
  });
  const groups = [
    { id: 'own', options: [option('own', 'gone', true), option('own', 'desk')] },
    {
      id: 'sales',
      options: [option('sales', 'gone', true), option('sales', 'desk'), option('sales', 'mobile')],
    },
    { id: 'closed', options: [option('closed', 'gone', true)] },
  ] as unknown as Parameters<typeof pickClassicSenderOption>[0];
  expect(pickClassicSenderOption(groups, channelId, phoneId)?.id).toBe(expected);
});

// ---------- Lists that are searched on the spot ----------

test('a local search marks its word in every field, also in lists', () => {
  // Only the first document has numbers, and its name contains the searched word twice, in
  // different case.
  const documents = [
    { name: 'Anna Hannover', phoneNumbers: [{ e164: '+491' }, { e164: '+492' }] },
    { name: 'Ben', phoneNumbers: [] },
  ];
  const search = (query: string, includeAll = false) =>
    searchLocalDocuments(documents, query, ['name', 'phoneNumbers.e164'], includeAll);
  expect(search('ANN')[0]!.highlights[0]!.texts).toEqual([
    { value: 'Ann', type: 'hit' },
    { value: 'a H', type: 'text' },
    { value: 'ann', type: 'hit' },
    { value: 'over', type: 'text' },
  ]);
  // Just the second number contains "492", so the first must not add a highlight.
  expect(search('492')[0]!.highlights).toHaveLength(1);
  // "a h" is found across the space in "Anna Hannover", and "+49" counts one document although
  // both its numbers match. No field contains "a b". An empty query finds nothing unless all
  // documents are asked for.
  const searches = [search('a h'), search('+49'), search('a b'), search(''), search('', true)];
  expect(searches.map(({ length }) => length)).toEqual([1, 1, 0, 0, 2]);
});
