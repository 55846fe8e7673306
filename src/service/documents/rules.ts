import type { Person } from '../backEnd';

/** `path` holds the names of a document's path, or of a collection's. */
export type Rules = (uid: string | undefined, access: 'read' | 'write', path: string[]) => boolean;

const READ_BY_EVERYBODY = ['Plans', 'Providers', 'InAppInfo', 'Surveys', 'Integrations'];
const OWN = [
  'users',
  'FeatureFlags',
  'ExperimentalFlags',
  'SmartAnswersConfigs',
  'MicrosoftPresenceConnector',
];
const OF_THE_ACCOUNT = ['Accounts', 'AccountSettings', 'AccountFeatureFlags', 'ZelPbxAccountMigrationStatus'];

export const createRules =
  (people: readonly Person[], getAssistants: (uid: string) => unknown): Rules =>
  (uid, access, [root, owner]) => {
    const person = people.find((each) => each.uid === uid);
    if (!person || !root) return false;
    if (READ_BY_EVERYBODY.includes(root)) return access === 'read';
    if (OWN.includes(root)) return owner === person.uid;
    if (root === 'AssistantConfigs') return [getAssistants(person.uid)].flat().includes(owner);
    return OF_THE_ACCOUNT.includes(root) && owner === person.accountId;
  };
