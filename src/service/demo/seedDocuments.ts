/*
 * Writes the starting state of the demo into the database: plans, integrations, presets, the two
 * companies with their channels and inboxes, and the data of each person who can sign in.
 * seedDocuments runs the steps one after the other, and the create functions turn the plain
 * descriptions of people into records without touching the database. Which PBX a company uses
 * decides the shape of several records. Colleagues who can't sign in get a webuser but no user
 * document.
 */
import { BUILTIN_INTEGRATION_CATALOGUE } from '@/renderer/data/integrationCatalogue';
import type { Documents } from '../backEnd';
import { toSipUser } from '../pbx/sip/SipConnection';
import { ASSISTANT_RIGHTS, seedAssistants } from './assistants';
import { createCallLog } from './callLogs';
import { CHANNELS, type DemoChannel } from './channels';
import { TEAM_SOURCE } from './contacts';
import { createInboxEvents } from './inboxEvents';
import { toPortraitUrl } from './names';
import { COLLEAGUES, type Colleague, type DemoPerson, HARPER, NORDHAUS, PEOPLE } from './people';
import { PLANS } from './plans';
import { PROVIDERS, SMART_ANSWERS_QUESTIONS, SURVEYS } from './presets';
import type {
  AccountFeatureFlagsDocument,
  AccountRecord,
  ExperimentalFlagsDocument,
  FeatureFlagsDocument,
  UserRecord,
  WebuserRecord,
} from './records';
import { daysAgo, minutesAgo } from './time';
import { createConnections, createFavorites, createPhones, SMART_ANSWERS_SETS } from './userData';

const isOnZelPbx = ({ accountId }: { accountId: string }) => accountId === NORDHAUS.accountId;

/**
 * Gives the value to every source that createConnections lists, which includes the own address
 * book; a new person has that one alone. All keys share the same value object.
 */
const forEachCrm = <Value>(person: DemoPerson, value: Value) =>
  Object.fromEntries(createConnections(person).map(({ name }) => [name, value]));

/**
 * The free plan wins over the company's plan; otherwise Nordhaus has Business and Harper has Pro.
 * The rights from ASSISTANT_RIGHTS are spread in late and may replace fields above them, but not
 * the two below. Without a figure of their own, people have used 64 call boosts, while a stated 0
 * would stay 0.
 */
const createUser = (person: DemoPerson): UserRecord => ({
  locale: isOnZelPbx(person) ? 'de-DE' : 'en-GB',
  product: 'parlona',
  isDnd: false,
  createdAt: daysAgo(900),
  email: person.email,
  firstName: person.firstName,
  lastName: person.lastName,
  avatarUrl: toPortraitUrl(person.firstName, person.lastName),
  onboarding: person.isNew
    ? { path: '/setup/start', completed: false }
    : { path: '/setup/done', completed: true },
  plan: person.hasFreePlan ? 'FREE' : isOnZelPbx(person) ? 'PREMIUM_TIER_B' : 'PREMIUM_TIER_A',
  masterSipId: person.accountId,
  webUserId: person.webUserId,
  contactNameFormat: 'FIRST_NAME_LAST_NAME',
  sortContactsBy: 'FIRST_NAME',
  hasCallTranscription: !person.hasFreePlan,
  hasCallSummary: !person.hasFreePlan,
  hasCallHeadline: true,
  openAIConsentAt: daysAgo(200),
  usedQuotas: { CALL_BOOSTS: person.usedCallBoosts ?? 64 },
  ...ASSISTANT_RIGHTS[person.uid],
  defaultCallLoggingEntityTypes: forEachCrm<['contacts']>(person, ['contacts']),
  integrationConfiguration: forEachCrm(person, { summaryAutoPushEnabled: true }),
});

/**
 * Two states change their name here: BUSY becomes IN_CALL, and FOLLOW_UP becomes ONLINE.
 */
const CLASSIC_STATUS = {
  OFFLINE: 'OFFLINE',
  DND: 'DND',
  BUSY: 'IN_CALL',
  ONLINE: 'ONLINE',
  RINGING: 'RINGING',
  FOLLOW_UP: 'ONLINE',
} as const;

function createWebuser(colleague: Colleague): WebuserRecord {
  const { firstName, lastName, email, isAdmin, statusNote, status } = colleague;
  const common = {
    firstName,
    lastName,
    email,
    avatarUrl: toPortraitUrl(firstName, lastName),
    admin: !!isAdmin,
    statusNote,
  };
  // For the classic PBX one status field is enough; what follows is for the zel PBX, where the
  // status also has its times.
  if (!isOnZelPbx(colleague)) return { ...common, userStatus: CLASSIC_STATUS[status] };
  // A follow-up ends two minutes after the start of the service, since a negative age lies ahead.
  // Both fields that hold this end get the same value; for other states it is null.
  const validUntil = status === 'FOLLOW_UP' ? minutesAgo(-2) : null;
  return {
    ...common,
    zelPbxStatus: status,
    zelPbxStatusLastUpdatedAt: minutesAgo(status === 'OFFLINE' ? 900 : 12),
    zelPbxStatusValidUntil: validUntil,
    dnd: { isActive: status === 'DND' },
    followUp: { isActive: status === 'FOLLOW_UP', validUntil },
  };
}

const FEATURE_FLAGS: FeatureFlagsDocument = {
  isPremium: true,
  hasIntegrationEntityCallLogging: true,
  hasContactStreaming: true,
  hasAssistant: true,
  useSipClient: true,
  hasCallHeadline: true,
  hasSmartAnswers: true,
};
const EXPERIMENTAL_FLAGS: ExperimentalFlagsDocument = {
  hasCallActionItems: true,
  hasCallSmallTalk: true,
  hasCustomWords: true,
  hasPostCallAnalysis: true,
};

function seedInbox(documents: Documents, channel: DemoChannel, path: string) {
  // The index counts all events, also those that createCallLog gives no log for, so a skipped
  // event leaves a gap and doesn't shift the later ones.
  for (const [index, [sessionId, event]] of Object.entries(createInboxEvents(channel)).entries()) {
    documents.set(`${path}/inbox-events/${sessionId}`, event);
    const callLog = createCallLog(event, channel.accountId, index);
    if (!callLog) continue;
    documents.set(`${path}/call-logs/${sessionId}`, callLog.log);
    for (const entity of callLog.entities) {
      documents.set(`${path}/call-logs/${sessionId}/entities/${entity.logId}`, entity);
    }
  }
}

/**
 * Each record is copied at its top level, so the object handed over isn't the preset itself;
 * nested objects are still shared with it.
 */
const seedCollection = (documents: Documents, path: string, records: Record<string, object>) => {
  for (const [id, record] of Object.entries(records)) documents.set(`${path}/${id}`, { ...record });
};

function seedUserData(documents: Documents, person: DemoPerson) {
  const user = `users/${person.uid}`;
  for (const [index, favorite] of createFavorites(person).entries()) {
    documents.set(`${user}/favorites/favorite-${index + 1}`, favorite);
  }
  for (const connection of createConnections(person)) {
    documents.set(`${user}/integrations/${connection.name}`, connection);
  }
  for (const phone of createPhones(person)) documents.set(`${user}/phones/${phone.id}`, phone);
  // The id goes into the path and is left out of the document.
  for (const { id, ...set } of SMART_ANSWERS_SETS) {
    documents.set(`SmartAnswersConfigs/${person.uid}/sets/${id}`, set);
  }
  seedCollection(documents, `SmartAnswersConfigs/${person.uid}/questions`, SMART_ANSWERS_QUESTIONS);
}

function seedAccounts(documents: Documents) {
  const accounts: [string, AccountRecord, AccountFeatureFlagsDocument][] = [
    [
      NORDHAUS.accountId,
      { name: NORDHAUS.company, domain: 'parlona.de' },
      { hasZelPbx: true, hasWebhook: true },
    ],
    [HARPER.accountId, { name: HARPER.company, domain: 'parlona.co.uk' }, { hasZelPbx: false }],
  ];
  for (const [id, account, flags] of accounts) {
    documents.set(`Accounts/${id}`, account);
    documents.set(`AccountFeatureFlags/${id}`, flags);
    // The first word of the company's name becomes its custom word: Nordhaus or Harper.
    documents.set(`AccountSettings/${id}`, {
      customWords: [{ id: 'word-1', value: account.name?.split(' ')[0], enabled: true }],
    });
  }
  for (const colleague of COLLEAGUES) {
    documents.set(
      `Accounts/${colleague.accountId}/webusers/${colleague.webUserId}`,
      createWebuser(colleague),
    );
  }
  for (const channel of CHANNELS) {
    const { id, accountId, record, dialedIn } = channel;
    const path = `Accounts/${accountId}/channels/${id}`;
    documents.set(path, record);
    seedInbox(documents, channel, path);
    for (const webuserId of record.members) {
      // Every member of a channel must be in COLLEAGUES, or the seeding stops here with a
      // TypeError.
      const status = COLLEAGUES.find(({ webUserId }) => webUserId === webuserId)!.status;
      // A follow-up counts as ONLINE for both companies here, while BUSY stays BUSY, unlike in
      // CLASSIC_STATUS.
      documents.set(`${path}/member-infos/${webuserId}`, {
        accountId,
        webuserId,
        status: status === 'FOLLOW_UP' ? 'ONLINE' : status,
        dialedIn: dialedIn.includes(webuserId),
        endpointIds: [toSipUser(webuserId)],
      });
    }
  }
}

/** Fills the empty database with two companies at work. */
export function seedDocuments(documents: Documents) {
  for (const plan of PLANS) documents.set(`Plans/${plan.id}`, plan);
  for (const { id, ...integration } of BUILTIN_INTEGRATION_CATALOGUE) {
    // The own address book also knows private contacts.
    const more = integration.name === TEAM_SOURCE ? ['SCOPE'] : [];
    // A new array takes the extra attribute, so the shared catalogue keeps its own as they were.
    documents.set(`Integrations/${id}`, {
      ...integration,
      contactAttributes: [...integration.contactAttributes, ...more],
    });
  }
  seedCollection(documents, 'Providers', PROVIDERS);
  seedCollection(documents, 'Surveys', SURVEYS);
  seedAccounts(documents);
  seedAssistants(documents);
  for (const person of PEOPLE) {
    documents.set(`users/${person.uid}`, createUser(person));
    documents.set(`FeatureFlags/${person.uid}`, { ...FEATURE_FLAGS, isTestAccount: !!person.isTester });
    // On the free plan the document exists but holds no flags.
    documents.set(`ExperimentalFlags/${person.uid}`, person.hasFreePlan ? {} : EXPERIMENTAL_FLAGS);
    seedUserData(documents, person);
  }
}
