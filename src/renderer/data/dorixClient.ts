import { z } from 'zod';
import {
  type DorixContact,
  type DorixContactSearchResult,
  type LabeledIntegrationEntity,
  zCallLogDraft_RequestDto,
  zContactData,
  zContactScope,
  zTaskData,
} from './dorixSchemas';
import { IntegrationEntityType } from './enums';

/** An answer outside 200-299. */
export class DorixRequestError extends Error {
  override name = 'DorixRequestError';
  constructor(
    message: string,
    readonly status: number,
    readonly body: unknown,
  ) {
    super(message);
  }
}

export type SendAgain = (headers: Record<string, string>) => Promise<unknown>;

export interface DorixClientConfig {
  baseUrl: string;
  headers: () => Promise<Record<string, string>>;
  /** May send the failed request again with changed headers and return that outcome, or throw what callers shall see. */
  onError?: (error: unknown, sendAgain: SendAgain) => Promise<unknown>;
}

let config: DorixClientConfig | undefined;

export const configureDorixClient = (next: DorixClientConfig) => {
  config = next;
};

function withQuery(url: string, query: object) {
  const parameters = new URLSearchParams();
  for (const [name, value] of Object.entries(query)) {
    for (const item of Array.isArray(value) ? value : [value]) {
      if (item !== undefined) parameters.append(name, String(item));
    }
  }
  return parameters.size > 0 ? `${url}?${parameters}` : url;
}

async function send(url: string, init: RequestInit) {
  const response = await fetch(url, init);
  const text = await response.text();
  let answer: unknown = text || undefined;
  try {
    answer = JSON.parse(text);
  } catch {
    // an empty answer or a plain text stays what it is
  }
  if (!response.ok) throw new DorixRequestError(response.statusText, response.status, answer);
  return answer;
}

/** A CRM may never answer. After this time its request counts as failed, and stops holding up others. */
const REQUEST_LIMIT_MS = 20_000;
/**
 * What a CRM was asked to write, it may write all the same once the request is given up, and the next try would write it
 * again. After this time any gateway on the way has given up too.
 */
const WRITE_LIMIT_MS = 5 * 60_000;

/** One operation of the platform. The request is checked against its schema before anything is sent. */
const operation =
  <Answer>() =>
  <Schema extends z.ZodType<object>>(
    method: 'GET' | 'POST',
    path: string,
    createSchema: () => Schema,
    limitMs = REQUEST_LIMIT_MS,
  ) =>
  async (input: z.input<Schema>, { signal }: { signal?: AbortSignal } = {}): Promise<{ data: Answer }> => {
    if (!config) throw new Error('The integration platform client is not configured');
    const { baseUrl, headers, onError } = config;
    const sendWith = async (extraHeaders: Record<string, string> = {}) => {
      const valid = createSchema().parse(input);
      const allHeaders = { ...(await headers()), ...extraHeaders };
      const limit = AbortSignal.timeout(limitMs);
      const request = { headers: allHeaders, signal: signal ? AbortSignal.any([signal, limit]) : limit };
      return method === 'GET'
        ? send(withQuery(baseUrl + path, valid), request)
        : send(baseUrl + path, {
            ...request,
            method,
            headers: { ...allHeaders, 'content-type': 'application/json' },
            body: JSON.stringify(valid),
          });
    };
    try {
      return { data: (await sendWith()) as Answer };
    } catch (error) {
      if (!onError || signal?.aborted) throw error;
      return { data: (await onError(error, sendWith)) as Answer };
    }
  };

const ofIntegration = z.object({ integrationName: z.string() });
const ofContact = ofIntegration.extend({ contactId: z.string() });
const twoLetters = z.string().length(2).optional();
const userRegion = { locale: z.string().optional(), region: twoLetters, language: twoLetters };

/** What a CRM asks for at the end of a call or for a task: a free text, or one of some options. */
export interface FieldDescription {
  label: string;
  type?: string | null;
  options?: { label: string; key: string }[] | null;
}

/** The integration platform: contacts, call logs and tasks in the user's CRMs. */
export const DorixClient = {
  Streaming: {
    start: operation<void>()('POST', '/streaming.start', () => z.object({})),
  },
  Users: {
    getAuthSessionUrl: operation<{ url: string }>()('GET', '/users.integrations.getAuthSessionUrl', () =>
      ofIntegration.extend({
        successUrl: z.url(),
        errorUrl: z.url(),
        domainModifier: z.string().optional(),
        ...userRegion,
      }),
    ),
    createIntegration: operation<void>()('POST', '/users.integrations.create', () =>
      ofIntegration.extend({ key: z.string(), apiUrl: z.string().optional(), ...userRegion }),
    ),
    deleteIntegration: operation<void>()('POST', '/users.integrations.delete', () => ofIntegration),
  },
  Contacts: {
    get: operation<DorixContact>()('GET', '/contacts.get', () => ofContact),
    getPhoneNumberMap: operation<{ map: Record<string, string> }>()(
      'GET',
      '/contacts.getPhoneNumberMap',
      () => z.object({ phoneNumbers: z.array(z.string()) }),
    ),
    listByPhoneNumber: operation<{ list: DorixContact[] }>()('GET', '/contacts.listByPhoneNumber', () =>
      z.object({ phoneNumber: z.string() }),
    ),
    list: operation<{ list: DorixContact[]; nextCursor?: string | null; nextPageToken?: string | null }>()(
      'GET',
      '/contacts.list',
      () =>
        z.object({
          page: z.number().optional(),
          limit: z.number().optional(),
          pageToken: z.string().optional(),
          scope: zContactScope.optional(),
        }),
    ),
    search: operation<{ list: DorixContactSearchResult[] }>()('GET', '/contacts.search', () =>
      z.object({ query: z.string(), scope: zContactScope.optional(), debug: z.boolean().optional() }),
    ),
    create: operation<DorixContact>()(
      'POST',
      '/contacts.create',
      () => ofIntegration.extend({ data: zContactData }),
      WRITE_LIMIT_MS,
    ),
    update: operation<DorixContact>()(
      'POST',
      '/contacts.update',
      () => ofContact.extend({ data: zContactData }),
      WRITE_LIMIT_MS,
    ),
    delete: operation<void>()('POST', '/contacts.delete', () => ofContact),
  },
  CallLogDrafts: {
    edit: operation<void>()('POST', '/call-log-drafts.edit', () => zCallLogDraft_RequestDto, WRITE_LIMIT_MS),
  },
  CallLogs: {
    describe: operation<FieldDescription>()('GET', '/call-logs.outcome.describe', () => ofIntegration),
  },
  Tasks: {
    create: operation<string>()(
      'POST',
      '/tasks.create',
      () => ofIntegration.extend({ data: zTaskData }),
      WRITE_LIMIT_MS,
    ),
    describeType: operation<FieldDescription>()('GET', '/tasks.type.describe', () => ofIntegration),
  },
  Entities: {
    get: operation<LabeledIntegrationEntity>()('GET', '/entities.get', () =>
      ofIntegration.extend({ entityType: z.enum(IntegrationEntityType), entityId: z.string() }),
    ),
    listByContactId: operation<{ items: LabeledIntegrationEntity[] }>()(
      'GET',
      '/entities.listByContactId',
      () => ofContact,
    ),
  },
};
