/*
 * Wraps the platform client's requests for contacts, integrations, call logs, tasks and entities,
 * and translates between its data and the app's. Contacts that come in pass through `toContact`,
 * lists of them after unusable items are dropped; fields that go out pass through
 * `toContactInput`. Creating and updating also run through `trackContactWrite`, so that
 * `contactWritesSettled` can wait for them. The object keeps no state of its own, so paging relies
 * on the caller handing back the token of the previous page.
 */
import { z } from 'zod';
import {
  type ContactScope,
  DorixClient,
  type DorixContactSearchResult,
  getBuildSettings,
} from '@/renderer/data';
import { contactsLogger } from '../logging';
import { editCallLogDraft } from './callLogDraft';
import { type ContactRecord, removeIntegrationPrefix } from './contactRecord';
import { trackContactWrite } from './contactWrites';
import { type IntegrationEntity, toEntityReference } from './entities';
import { getContactsByPhoneNumber } from './getContactsByPhoneNumber';
import { type ContactFields, readContactList, readContacts, toContact, toContactInput } from './toContact';

/** Lets go of an answer that nobody waits for any more. */
type Options = { signal?: AbortSignal };
/**
 * Where a method takes two of these, `supported` names the integration the request goes to, and
 * `connected` the one whose name is in the app's contact ids.
 */
type Named = { name: string };

export type ContactPage = { contacts: ContactRecord[]; hasMore: boolean; nextPageToken?: string };

/**
 * The two catches keep bad highlights from failing a search: a piece with an unknown type counts
 * as plain text, while any other mismatch, such as a missing score, empties the whole list for
 * that hit.
 */
const HighlightsSchema = z
  .array(
    z.object({
      path: z.string(),
      texts: z.array(z.object({ value: z.string(), type: z.enum(['hit', 'text']).catch('text') })),
      score: z.number(),
    }),
  )
  .catch([]);
/** One field of a hit in pieces, the found ones marked. */
export type SearchHighlight = z.output<typeof HighlightsSchema>[number];

export type ContactSearchHit = {
  document: ContactRecord;
  highlights: SearchHighlight[];
  score: { searchScore: number };
  searchVersion?: DorixContactSearchResult['searchVersion'];
  ranking?: number;
};

export type CrmTaskInput = {
  callReference: { sessionId: string; channelId: string };
  integrationEntities: IntegrationEntity[];
  title: string;
  /** HTML. */
  content: string;
  dueAt: number;
  /** The key of the task's type. */
  type: string;
};

const PAGE_SIZE = 100;

/** The only way to the user's CRMs. Failures reach the caller as errors whose message can be shown. */
export const integrationPlatformService = {
  getContactsByPhoneNumber,
  editCallLogDraft,

  async startStreaming(): Promise<void> {
    contactsLogger.log('Starting streaming for user');
    await DorixClient.Streaming.start({});
  },

  async getSearchResults(
    query: string,
    scope?: ContactScope,
    options?: Options,
  ): Promise<ContactSearchHit[]> {
    const { data } = await DorixClient.Contacts.search({ query, scope }, options);
    // Has to come before `toContact`, which builds the record's id from source and id without
    // checking either. An answer without a list throws here instead of passing for a search with
    // no hits.
    const hits = readContactList(data, ({ item }) => item);
    return hits.map(({ item, highlights, score, searchVersion, ranking }) => ({
      document: toContact(item),
      highlights: HighlightsSchema.parse(highlights),
      score: { searchScore: score },
      searchVersion,
      ranking: typeof ranking === 'number' ? ranking : undefined,
    }));
  },

  async getContactById(integrationName: string, contactId: string, options?: Options) {
    contactsLogger.log('Getting contact by id:', contactId);
    // The id goes out as it was given. Unlike updating and deleting, this removes no integration
    // prefix.
    const { data } = await DorixClient.Contacts.get({ integrationName, contactId }, options);
    return toContact(data);
  },

  async getContactPage(pageToken?: string, scope?: ContactScope, options?: Options): Promise<ContactPage> {
    contactsLogger.log('getting contact page with page Token', pageToken, scope);
    try {
      const { data } = await DorixClient.Contacts.list({ scope, limit: PAGE_SIZE, pageToken }, options);
      // A null token becomes undefined, and `hasMore` is derived from the same value, so the two
      // can't disagree about whether another page follows.
      const nextPageToken = data.nextPageToken ?? undefined;
      return {
        contacts: readContacts(data),
        hasMore: !!nextPageToken,
        nextPageToken,
      };
    } catch (error) {
      // A cancelled request is no failure worth logging, but it still rejects, so callers have to
      // expect the error after an abort.
      if (!options?.signal?.aborted) contactsLogger.error('Error getting contact page', error);
      throw error;
    }
  },

  /** Which contact each number belongs to. A later chunk's answer wins. */
  async getPhoneNumberMap(chunks: readonly string[][]): Promise<Record<string, string>> {
    const map: Record<string, string> = {};
    // The chunks are requested one after another, which makes the order of the answers that of the
    // chunks. If one request fails, the call rejects and the numbers already mapped are lost.
    for (const phoneNumbers of chunks) {
      const { data } = await DorixClient.Contacts.getPhoneNumberMap({ phoneNumbers });
      Object.assign(map, data.map);
    }
    return map;
  },

  async createContact(supported: Named, connected: Named, fields: ContactFields): Promise<ContactRecord> {
    const { data } = await trackContactWrite(
      DorixClient.Contacts.create({ integrationName: supported.name, data: toContactInput(fields) }),
    );
    // `source` has to follow the spread to replace the answer's own. `toContact` builds the ids
    // from it: source "ZOHO" and id "42" give "ZOHO_42".
    return toContact({ ...data, source: connected.name });
  },

  // A null field becomes undefined in the request, whereas an empty string is sent as it is.
  // `createContactOnce` relies on this to clear a field.
  async updateContact(supported: Named, fields: ContactFields, contact: ContactRecord) {
    const { data } = await trackContactWrite(
      DorixClient.Contacts.update({
        integrationName: supported.name,
        contactId: removeIntegrationPrefix(supported.name, contact.id),
        data: toContactInput(fields),
      }),
    );
    return toContact(data);
  },

  // The prefix removed is the connected name, though the request is addressed by the supported
  // one. Deletions aren't tracked, so `contactWritesSettled` doesn't wait for them.
  async deleteContact(contactId: string, supported: Named, connected: Named): Promise<void> {
    await DorixClient.Contacts.delete({
      integrationName: supported.name,
      contactId: removeIntegrationPrefix(connected.name, contactId),
    });
  },

  /** The address of the CRM's consent page. */
  async getAuthSessionUrl(integrationName: string, domainModifier?: string, region?: string) {
    const resultPages = getBuildSettings().VITE_OAUTH_RESULT_BASE_URL;
    const { data } = await DorixClient.Users.getAuthSessionUrl({
      integrationName,
      successUrl: `${resultPages}/success`,
      errorUrl: `${resultPages}/error`,
      domainModifier,
      region,
    });
    contactsLogger.log('Auth session URL for', integrationName, 'retrieved');
    return data.url;
  },

  async addIntegration(
    { name, key, url }: { name: string; key: string; url: string },
    { displayName }: { displayName: string },
    region?: string,
  ): Promise<void> {
    contactsLogger.log('Adding integration:', name);
    await DorixClient.Users.createIntegration({ integrationName: name, key, apiUrl: url, region });
    contactsLogger.log('Integration', displayName, 'added');
  },

  async deleteIntegration(integrationName: string): Promise<void> {
    contactsLogger.log('Deleting integration:', integrationName);
    await DorixClient.Users.deleteIntegration({ integrationName });
    contactsLogger.log('Integration', integrationName, 'deleted');
  },

  async getCallLogOutcomeOptions(integrationName: string) {
    return (await DorixClient.CallLogs.describe({ integrationName })).data;
  },

  async getTaskTypeOptions(integrationName: string) {
    return (await DorixClient.Tasks.describeType({ integrationName })).data;
  },

  async createTask(
    integrationName: string,
    { callReference, integrationEntities, ...task }: CrmTaskInput,
    options?: Options,
  ) {
    // The call reference travels as `attributes`, and entities shrink to id, type and source, so
    // labels and log ids stay in the app. The other task fields go out unchanged.
    const data = {
      ...task,
      attributes: callReference,
      integrationEntities: integrationEntities.map(toEntityReference),
    };
    await DorixClient.Tasks.create({ integrationName, data }, options);
  },

  async getEntity({ source, id, type }: IntegrationEntity) {
    return (await DorixClient.Entities.get({ integrationName: source, entityId: id, entityType: type })).data;
  },

  /** `contactId` is the CRM's own id. */
  async getEntitiesForContact(integrationName: string, contactId: string) {
    // The id of a `ContactRecord` needs its prefix removed first, as `getContactEntity` does.
    return (await DorixClient.Entities.listByContactId({ integrationName, contactId })).data.items;
  },
};
