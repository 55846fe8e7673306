/*
 * Derives what belongs to a single user: favorites, connected integrations and phones, plus sets
 * of smart answers that are the same for everybody. The three functions build new records on each
 * call and write nothing themselves. A new person starts without favorites and with the team's
 * source as the only connection.
 */
import { BOOKS, getContacts, TEAM_SOURCE } from './contacts';
import { type DemoPerson, NORDHAUS } from './people';
import type {
  ConnectedIntegrationRecord,
  FavoriteDocument,
  PhoneRecord,
  SmartAnswersSetRecord,
} from './records';
import { daysAgo, minutesAgo } from './time';

const FAVORITES = 4;
/** Each of these troubles brings a banner, so only one person has it. */
const HAS_DEAD_FAVORITE = 'mats-olsen';
const NEEDS_NEW_LOGIN = { uid: 'tom-hughes', source: 'OUTLOOK' };

/**
 * Its contactId has the same form as those built in createFavorites, source and id joined by an
 * underscore, but it isn't drawn from getContacts.
 */
const DEAD_FAVORITE: FavoriteDocument = {
  contactId: 'HUBSPOT_404',
  integrationName: 'HUBSPOT',
  displayName: 'Gerd Lohmann',
  firstName: 'Gerd',
  lastName: 'Lohmann',
  isTeam: false,
};

export function createFavorites({ uid, accountId, webUserId, isNew }: DemoPerson): FavoriteDocument[] {
  if (isNew) return [];
  const contacts = getContacts(accountId);
  // At most two colleagues, and never the person themselves.
  const team = contacts.filter(({ id, isTeam }) => isTeam && id !== webUserId).slice(0, 2);
  // Skips the first 40 contacts with a last name and takes the next 4; an account with 40 or fewer
  // of them gets none. Contacts without a last name are left out because displayName is joined
  // from both names.
  const others = contacts.filter(({ isTeam, lastName }) => !isTeam && lastName).slice(40, 40 + FAVORITES);
  const favorites = [...team, ...others].map(({ id, source, firstName, lastName, isTeam }) => ({
    contactId: `${source}_${id}`,
    integrationName: source,
    displayName: `${firstName} ${lastName}`,
    firstName,
    lastName,
    isTeam: !!isTeam,
  }));
  return uid === HAS_DEAD_FAVORITE ? [...favorites, DEAD_FAVORITE] : favorites;
}

/**
 * syncInfo takes the time of the call in milliseconds, while the other times count back from the
 * start of the service.
 */
export const createConnections = ({ uid, accountId, isNew }: DemoPerson): ConnectedIntegrationRecord[] =>
  [...(isNew ? [] : (BOOKS[accountId] ?? [])), { source: TEAM_SOURCE }].map(({ source }) => ({
    name: source,
    url: '',
    key: '',
    authenticationRequired: uid === NEEDS_NEW_LOGIN.uid && source === NEEDS_NEW_LOGIN.source,
    createdAt: daysAgo(400),
    lastContactChangeAt: minutesAgo(95),
    syncInfo: { timestamp: Date.now(), state: 'FINISHED' },
    contactCount: getContacts(accountId).filter((contact) => contact.source === source).length,
  }));

/** Only the classic PBX keeps phones with the user. */
export function createPhones({ accountId, webUserId, firstName }: DemoPerson): PhoneRecord[] {
  if (accountId === NORDHAUS.accountId) return [];
  const common = { registrar: 'sip.parlona.example', outboundProxy: '' };
  // For w201 the caller id ends in 01, and 201 * 10 gives the base 2010 for the phone ids 2011 and
  // 2012. The factor leaves room for nine phones before the next person's base is reached.
  const callerId = `4411749602${webUserId.slice(-2)}`;
  const id = Number(webUserId.slice(1)) * 10;
  return [
    {
      ...common,
      id: id + 1,
      name: `${firstName}’s desk phone`,
      username: `${webUserId}e1`,
      state: 'REGISTER_SUCCESS',
      callerId,
    },
    {
      ...common,
      id: id + 2,
      name: 'Workshop phone',
      username: `${webUserId}e2`,
      state: 'UNREGISTER_SUCCESS',
      isDisconnectedByUser: true,
      callerId: '441174960100',
    },
  ];
}

const createQuestion = (id: string, title: string, question: string) => ({
  id,
  title,
  question,
  createdAt: daysAgo(60),
});

export const SMART_ANSWERS_SETS: readonly SmartAnswersSetRecord[] = [
  {
    id: 'first-contact',
    title: 'First contact',
    createdAt: daysAgo(60),
    autoCopyToNote: true,
    questions: [
      createQuestion('concern', 'Concern', 'What does the caller want?'),
      createQuestion('room', 'Room', 'Which room or building is it about?'),
      createQuestion('deadline', 'Deadline', 'By when does the caller need an answer?'),
    ],
  },
  {
    id: 'complaint',
    title: 'Complaint',
    createdAt: daysAgo(31),
    questions: [
      createQuestion('fault', 'Fault', 'What exactly is wrong?'),
      createQuestion('order', 'Order', 'Which order or serial number is it?'),
    ],
  },
];
