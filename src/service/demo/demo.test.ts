/*
 * Runs the demo's data through the schemas of the app and makes sure that the invented call
 * history is varied enough. The first test gives seedDocuments a store whose set validates instead
 * of saving, then checks the contacts of both accounts, which it fetches separately. The second
 * builds the events of the channels directly and compares the distinct values of a few fields.
 */
import { expect, test } from 'vitest';
import type { z } from 'zod';
import {
  AccountDocumentSchema,
  AccountFeatureFlagsDocumentSchema,
  AccountSettingsDocumentSchema,
  AgentConfigSchema,
  AssistantConfigSchema,
  AssistantResultSchema,
  CallLogDocumentSchema,
  ChannelDocumentSchema,
  ConnectedIntegrationSchema,
  EntityDocumentSchema,
  ExperimentalFlagsDocumentSchema,
  FavoriteDocumentSchema,
  FeatureFlagsDocumentSchema,
  ForwardingType,
  InboxEventDocumentSchema,
  MemberInfoDocumentSchema,
  PhoneDocumentSchema,
  PlanDocumentSchema,
  ProviderDocumentSchema,
  SmartAnswersQuestionSchema,
  SmartAnswersSetSchema,
  SupportedIntegrationSchema,
  SurveyDocumentSchema,
  UserDocumentSchema,
  WebuserDocumentSchema,
  zContact,
} from '@/renderer/data';
import type { Documents } from '../backEnd';
import { CHANNELS } from './channels';
import { getContacts } from './contacts';
import { createInboxEvents } from './inboxEvents';
import { HARPER, NORDHAUS } from './people';
import type { InboxEventRecord } from './records';
import { seedDocuments } from './seedDocuments';

/** By the names of the collections on the way to a document. */
const SCHEMAS: Record<string, z.ZodType> = {
  users: UserDocumentSchema,
  'users/favorites': FavoriteDocumentSchema,
  'users/integrations': ConnectedIntegrationSchema,
  'users/phones': PhoneDocumentSchema,
  Plans: PlanDocumentSchema,
  Integrations: SupportedIntegrationSchema,
  Providers: ProviderDocumentSchema,
  Surveys: SurveyDocumentSchema,
  'SmartAnswersConfigs/sets': SmartAnswersSetSchema.omit({ id: true }),
  'SmartAnswersConfigs/questions': SmartAnswersQuestionSchema.omit({ id: true }),
  AssistantConfigs: AssistantConfigSchema,
  'AssistantConfigs/Agents': AgentConfigSchema,
  'AssistantConfigs/Results': AssistantResultSchema,
  FeatureFlags: FeatureFlagsDocumentSchema,
  ExperimentalFlags: ExperimentalFlagsDocumentSchema,
  AccountFeatureFlags: AccountFeatureFlagsDocumentSchema,
  AccountSettings: AccountSettingsDocumentSchema,
  Accounts: AccountDocumentSchema,
  'Accounts/webusers': WebuserDocumentSchema,
  'Accounts/channels': ChannelDocumentSchema,
  'Accounts/channels/member-infos': MemberInfoDocumentSchema,
  'Accounts/channels/inbox-events': InboxEventDocumentSchema,
  'Accounts/channels/call-logs': CallLogDocumentSchema,
  'Accounts/channels/call-logs/entities': EntityDocumentSchema,
};

test('the app accepts every document and contact of the demo', () => {
  const problems: string[] = [];
  const seen = new Set<string>();
  const check = (name: string, schema: z.ZodType, data: unknown) => {
    // safeParse returns the error instead of throwing, so one bad document does not hide the next
    // and a single run reports them together.
    const { error } = schema.safeParse(data);
    if (error) problems.push(`${name}: ${error.message}`);
  };
  const set = (path: string, data: unknown) => {
    // Collection names and document ids take turns in a path, so the even segments name the kind:
    // users/u1/phones/p1 becomes users/phones.
    const kind = path
      .split('/')
      .filter((_, index) => index % 2 === 0)
      .join('/');
    seen.add(kind);
    if (SCHEMAS[kind]) check(path, SCHEMAS[kind], data);
  };
  // The store has no method but set, so a call of another one would throw. The expectations run
  // right after this returns, so the writes have to happen synchronously.
  seedDocuments({ set } as unknown as Documents);
  for (const { accountId } of [NORDHAUS, HARPER]) {
    for (const contact of getContacts(accountId)) check(`${contact.source} ${contact.id}`, zContact, contact);
  }
  expect(problems).toEqual([]);
  // A schema whose collection was never written would report no problem either, so its absence has
  // to fail here. Further kinds in seen are allowed.
  expect([...seen]).toEqual(expect.arrayContaining(Object.keys(SCHEMAS)));
});

test('the demo has a call of every kind that the inbox tells apart', () => {
  const events = CHANNELS.flatMap((channel) => Object.values(createInboxEvents(channel)));
  // An undefined value becomes an empty array, which flatMap drops, so calls without the field do
  // not count as a kind.
  const kinds = (pick: (event: InboxEventRecord) => string | undefined) =>
    new Set(events.flatMap((event) => pick(event) ?? []));
  // Equality works both ways: a new ForwardingType fails here until the demo produces it.
  expect(kinds(({ call }) => call.forwardingInfo?.type)).toEqual(new Set(Object.values(ForwardingType)));
  expect(kinds(({ call }) => call.transferTarget?.type).size).toBe(4);
  // The status success and the three of WITHOUT_RESULT.
  expect(kinds(({ documentation }) => documentation?.summary?.status).size).toBe(4);
  expect(kinds(({ documentation }) => documentation?.voicemail?.transcription?.status).size).toBe(3);
  expect([...kinds(({ call }) => call.remotePhoneNumber)]).toEqual(
    expect.arrayContaining(['anonymous', '102']),
  );
});
