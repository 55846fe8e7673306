import { isDeepStrictEqual } from 'node:util';
import type { Person } from '../backEnd';
import type { Fields } from './values';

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

/** Documents that only the cloud makes and deletes, with the fields that rights and the routing of calls rest on. */
const SET_BY_THE_CLOUD: [path: RegExp, fields: string[]][] = [
  // A user's own are only the two AI features, `hasCallHeadline` and `hasSmartAnswers`.
  [
    /^FeatureFlags\/[^/]+$/,
    [
      ...['isTestAccount', 'isPremium', 'isExperimental', 'isTestPoolCandidate', 'useSipClient'],
      ...['hasDevTelephony', 'hasTulvoTelephony', 'hasContactStreaming', 'hasAssistant'],
      ...['hasIntegrationsPreviewEnabled', 'hasIntegrationEntityCallLogging'],
    ],
  ],
  [/^AccountFeatureFlags\/[^/]+$/, ['hasZelPbx', 'hasAiDisabled']],
  [
    /^users\/[^/]+$/,
    ['masterSipId', 'webUserId', 'assistantIds', 'canSeeAssistantTranscripts', 'plan', 'usedQuotas'],
  ],
  [/^Accounts\/[^/]+\/webusers\/[^/]+$/, ['admin', 'dnd', 'followUp']],
  [/^Accounts\/[^/]+\/channels\/[^/]+$/, ['members', 'phoneNumbers']],
  [/^Accounts\/[^/]+\/channels\/[^/]+\/member-infos\/[^/]+$/, ['endpointIds', 'dialedIn']],
];

/** For somebody who may write there: whether this change is theirs to make. */
export function mayChange(path: string, before: Fields | undefined, after: Fields | undefined): boolean {
  const [, fixed] = SET_BY_THE_CLOUD.find(([pattern]) => pattern.test(path)) ?? [];
  if (!fixed) return true;
  return !!before && !!after && fixed.every((name) => isDeepStrictEqual(before[name], after[name]));
}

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
