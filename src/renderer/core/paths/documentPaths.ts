/*
 * Builds the slash-separated paths of the database's collections and documents. Paths grow from a
 * root collection through `child`, which adds a collection's name and an encoded id: the id `a/b`
 * becomes `a%2Fb` and stays one segment. Collection paths end with a name, document paths with an
 * id, and the two tables build on each other, so a parent's path is written in one place.
 */
import {
  AccountCollection,
  AccountSettingsCollection,
  AssistantCollection,
  CallLogsCollection,
  ChannelCollection,
  type InboxEventIdentifier,
  RootCollection,
  SmartAnswersCollection,
  UserCollection,
} from '@/renderer/data';

/** The database decodes nothing, so only the separator is encoded: any other change would name another document. */
const child = (collection: string, id: string) => `${collection}/${id.replaceAll('/', '%2F')}`;

const user = (uid: string) => child(RootCollection.USERS, uid);
const account = (accountId: string) => child(RootCollection.ACCOUNTS, accountId);
const accountSettings = (accountId: string) => child(RootCollection.ACCOUNT_SETTINGS, accountId);
const assistant = (assistantId: string) => child(RootCollection.ASSISTANT_CONFIGS, assistantId);
const smartAnswersConfig = (uid: string) => child(RootCollection.SMART_ANSWERS_CONFIGS, uid);
/**
 * Uses `collectionPaths` before its declaration, which works because the name is only looked up
 * when the function is called, after the module has loaded.
 */
const channel = (accountId: string, channelId: string) =>
  child(collectionPaths.channels(accountId), channelId);
const callLog = (accountId: string, channelId: string, sessionId: string) =>
  child(`${channel(accountId, channelId)}/${ChannelCollection.CALL_LOGS}`, sessionId);

/** The collections below a document; those at the root are named by `RootCollection`. */
export const collectionPaths = {
  devices: (uid: string) => `${user(uid)}/${UserCollection.DEVICES}`,
  favorites: (uid: string) => `${user(uid)}/${UserCollection.FAVORITES}`,
  integrations: (uid: string) => `${user(uid)}/${UserCollection.INTEGRATIONS}`,
  phones: (uid: string) => `${user(uid)}/${UserCollection.PHONES}`,

  webusers: (accountId: string) => `${account(accountId)}/${AccountCollection.WEBUSERS}`,
  // The written return type breaks a circle: `channel` calls this function, and other members of
  // the same object call `channel`, so TypeScript couldn't infer the object's type.
  channels: (accountId: string): string => `${account(accountId)}/${AccountCollection.CHANNELS}`,
  memberInfos: (accountId: string, channelId: string) =>
    `${channel(accountId, channelId)}/${ChannelCollection.MEMBER_INFOS}`,
  inboxEvents: (accountId: string, channelId: string) =>
    `${channel(accountId, channelId)}/${ChannelCollection.INBOX_EVENTS}`,
  // The deepest path here: account, channel and call log each add a name and an id, and the
  // entities' name makes seven segments.
  callLogEntities: (accountId: string, channelId: string, sessionId: string) =>
    `${callLog(accountId, channelId, sessionId)}/${CallLogsCollection.ENTITIES}`,
  // Webhooks lie below the account's settings, a root document of its own with the same id, not
  // below the account.
  webhooks: (accountId: string) => `${accountSettings(accountId)}/${AccountSettingsCollection.WEBHOOKS}`,

  agents: (assistantId: string) => `${assistant(assistantId)}/${AssistantCollection.AGENTS}`,
  assistantResults: (assistantId: string) => `${assistant(assistantId)}/${AssistantCollection.RESULTS}`,

  // The three smart-answers collections lie below a configuration document that has the user's id,
  // not below the user's document.
  smartAnswersSets: (uid: string) => `${smartAnswersConfig(uid)}/${SmartAnswersCollection.SETS}`,
  smartAnswersChannels: (uid: string) => `${smartAnswersConfig(uid)}/${SmartAnswersCollection.CHANNELS}`,
  smartAnswersQuestions: (uid: string) => `${smartAnswersConfig(uid)}/${SmartAnswersCollection.QUESTIONS}`,
};

export const documentPaths = {
  user,
  // Calls have no entry in `collectionPaths`, so their collection is named here.
  call: (uid: string, callId: string) => child(`${user(uid)}/${UserCollection.CALLS}`, callId),
  device: (uid: string, deviceId: string) => child(collectionPaths.devices(uid), deviceId),
  favorite: (uid: string, favoriteId: string) => child(collectionPaths.favorites(uid), favoriteId),
  phone: (uid: string, phoneId: string) => child(collectionPaths.phones(uid), phoneId),
  // Both kinds of flags are root documents that share the user's id, so they aren't part of the
  // user's document or its collections.
  featureFlags: (uid: string) => child(RootCollection.FEATURE_FLAGS, uid),
  experimentalFlags: (uid: string) => child(RootCollection.EXPERIMENTAL_FLAGS, uid),
  microsoftPresenceConnector: (uid: string) => child(RootCollection.MICROSOFT_PRESENCE_CONNECTOR, uid),

  account,
  webuser: (accountId: string, webuserId: string) => child(collectionPaths.webusers(accountId), webuserId),
  accountSettings,
  accountFeatureFlags: (accountId: string) => child(RootCollection.ACCOUNT_FEATURE_FLAGS, accountId),
  migrationStatus: (accountId: string) => child(RootCollection.ZEL_PBX_ACCOUNT_MIGRATION_STATUS, accountId),
  webhook: (accountId: string, webhookId: string) => child(collectionPaths.webhooks(accountId), webhookId),

  channel,
  inboxEvent: ({ accountId, channelId, docId }: InboxEventIdentifier) =>
    child(collectionPaths.inboxEvents(accountId, channelId), docId),
  callLog,
  // A task has the session's id, as the call log does; only the collection below the channel tells
  // their paths apart.
  task: (accountId: string, channelId: string, sessionId: string) =>
    child(`${channel(accountId, channelId)}/${ChannelCollection.TASKS}`, sessionId),

  assistantResult: (assistantId: string, resultId: string) =>
    child(collectionPaths.assistantResults(assistantId), resultId),

  smartAnswersSet: (uid: string, setId: string) => child(collectionPaths.smartAnswersSets(uid), setId),
  smartAnswersChannel: (uid: string, channelId: string) =>
    child(collectionPaths.smartAnswersChannels(uid), channelId),
};
