/** Where the documents lie in the cloud's document database; shared with the back ends. */
export const RootCollection = {
  USERS: 'users',
  ACCOUNTS: 'Accounts',
  ACCOUNT_FEATURE_FLAGS: 'AccountFeatureFlags',
  ACCOUNT_SETTINGS: 'AccountSettings',
  ASSISTANT_CONFIGS: 'AssistantConfigs',
  EXPERIMENTAL_FLAGS: 'ExperimentalFlags',
  FEATURE_FLAGS: 'FeatureFlags',
  IN_APP_INFO: 'InAppInfo',
  INTEGRATIONS: 'Integrations',
  MICROSOFT_PRESENCE_CONNECTOR: 'MicrosoftPresenceConnector',
  PLANS: 'Plans',
  PROVIDERS: 'Providers',
  SMART_ANSWERS_CONFIGS: 'SmartAnswersConfigs',
  SURVEYS: 'Surveys',
  ZEL_PBX_ACCOUNT_MIGRATION_STATUS: 'ZelPbxAccountMigrationStatus',
} as const;

/**
 * Collections below a user's document. `integrations` is lower case here but capitalised at the
 * root; names are case-sensitive, so the two can't be swapped.
 */
export const UserCollection = {
  CALLS: 'calls',
  DEVICES: 'devices',
  FAVORITES: 'favorites',
  INTEGRATIONS: 'integrations',
  PHONES: 'phones',
} as const;

export const AccountCollection = { CHANNELS: 'channels', WEBUSERS: 'webusers' } as const;

/**
 * Lie below `Accounts/{accountId}/channels/{channelId}`. Call logs and tasks there both use the
 * call's session id as document id.
 */
export const ChannelCollection = {
  CALL_LOGS: 'call-logs',
  INBOX_EVENTS: 'inbox-events',
  MEMBER_INFOS: 'member-infos',
  TASKS: 'tasks',
} as const;

/**
 * One level deeper, below a single call log: the CRM records it is logged to.
 */
export const CallLogsCollection = { ENTITIES: 'entities' } as const;

export const AccountSettingsCollection = { WEBHOOKS: 'webhooks' } as const;

/**
 * Below `AssistantConfigs/{assistantId}`, and capitalised, unlike the collections below users and
 * accounts.
 */
export const AssistantCollection = { AGENTS: 'Agents', RESULTS: 'Results' } as const;

export const SmartAnswersCollection = { SETS: 'sets', CHANNELS: 'channels', QUESTIONS: 'questions' } as const;
