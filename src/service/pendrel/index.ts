import { randomUUID } from 'node:crypto';
import type { BackEnd, Person, ServiceContext } from '../backEnd';
import { createRouter } from '../routes';
import { type CallLogDraft, CallLogs } from './callLogs';
import { Connections } from './connections';
import { ContactBook, type ContactData } from './contactBook';
import { getEntity, listEntities } from './entities';
import { notConnected } from './problems';
import { searchContacts } from './searchContacts';

interface ContactRequest {
  integrationName: string;
  contactId: string;
  data: ContactData;
}

export interface PendrelBackEnd extends BackEnd {
  bookOf(accountId: string): ContactBook;
  callLogs: CallLogs;
  /** Follow-up tasks that were created in a CRM. */
  tasks: unknown[];
}

const OUTCOMES = ['Connected', 'Left live message', 'Left voicemail', 'No answer', 'Busy', 'Wrong number'];
const TASK_TYPES = ['Call', 'Email', 'To-do'];
const toOptions = (labels: string[]) =>
  labels.map((label) => ({ label, key: label.toUpperCase().replace(/\W/g, '_') }));

/** The integration platform: the only way to the CRMs. */
export function createPendrel({ documents, personOf, url }: ServiceContext): PendrelBackEnd {
  const books = new Map<string, ContactBook>();
  const callLogs = new CallLogs(documents);
  const connections = new Connections(documents, url);
  const tasks: unknown[] = [];

  const bookOf = (accountId: string) => {
    const book = books.get(accountId) ?? new ContactBook(accountId);
    books.set(accountId, book);
    return book;
  };
  /** Only what the connected CRMs hold, and the team. */
  const listContacts = (person: Person, scope?: string | null) => {
    const sources = new Set(['PARLONA', ...connections.namesOf(person)]);
    return bookOf(person.accountId).contacts.filter(
      ({ source, isTeam }) =>
        sources.has(source) && (scope === 'team' ? isTeam : scope === 'contacts' ? !isTeam : true),
    );
  };
  const change = <T>(person: Person, source: string, run: (book: ContactBook) => T): T => {
    if (!connections.namesOf(person).includes(source)) throw notConnected();
    const result = run(bookOf(person.accountId));
    connections.reportChange(person, source);
    return result;
  };

  const route = createRouter({
    'POST /streaming.start': () => undefined,

    'GET /contacts.list': ({ person, query }) => {
      const start = Number(query.get('pageToken') ?? 0);
      const end = start + Number(query.get('limit') ?? 100);
      const contacts = listContacts(person, query.get('scope'));
      return { list: contacts.slice(start, end), nextPageToken: end < contacts.length ? String(end) : null };
    },
    'GET /contacts.search': ({ person, query }) => ({
      list: searchContacts(listContacts(person, query.get('scope')), query.get('query') ?? ''),
    }),
    'GET /contacts.get': ({ person, query }) =>
      bookOf(person.accountId).find(query.get('integrationName'), query.get('contactId')),
    'GET /contacts.listByPhoneNumber': ({ person, query }) => ({
      list: bookOf(person.accountId).findByNumber(query.get('phoneNumber') ?? ''),
    }),
    'GET /contacts.getPhoneNumberMap': ({ person, query }) => {
      const book = bookOf(person.accountId);
      const map = query.getAll('phoneNumbers').flatMap((number) => {
        const [contact] = book.findByNumber(number);
        return contact ? [[number, `${contact.source}_${contact.id}`]] : [];
      });
      return { map: Object.fromEntries(map) };
    },
    'POST /contacts.create': async ({ person, body }) => {
      const { integrationName, data } = await body<ContactRequest>();
      return change(person, integrationName, (book) => book.create(integrationName, data));
    },
    'POST /contacts.update': async ({ person, body }) => {
      const { integrationName, contactId, data } = await body<ContactRequest>();
      return change(person, integrationName, (book) => book.update(integrationName, contactId, data));
    },
    'POST /contacts.delete': async ({ person, body }) => {
      const { integrationName, contactId } = await body<ContactRequest>();
      change(person, integrationName, (book) => book.delete(integrationName, contactId));
    },

    'GET /users.integrations.getAuthSessionUrl': ({ person, query }) => ({
      url: connections.createConsentUrl({
        person,
        name: query.get('integrationName') ?? '',
        successUrl: query.get('successUrl') ?? url,
        errorUrl: query.get('errorUrl') ?? url,
      }),
    }),
    'POST /users.integrations.create': async ({ person, body }) => {
      const { integrationName, key, apiUrl } = await body<{
        integrationName: string;
        key: string;
        apiUrl?: string;
      }>();
      connections.connect(person, integrationName, key, apiUrl);
    },
    'POST /users.integrations.delete': async ({ person, body }) => {
      connections.disconnect(person, (await body<ContactRequest>()).integrationName);
    },

    'POST /call-log-drafts.edit': async ({ person, body }) =>
      callLogs.edit(person, await body<CallLogDraft>()),
    'GET /call-logs.outcome.describe': () => ({
      label: 'Outcome',
      type: 'SELECT',
      options: toOptions(OUTCOMES),
    }),
    'GET /tasks.type.describe': () => ({ label: 'Type', type: 'SELECT', options: toOptions(TASK_TYPES) }),
    'POST /tasks.create': async ({ body }) => {
      tasks.push(await body());
      return randomUUID();
    },
    'GET /entities.get': ({ person, query }) => {
      const source = query.get('integrationName');
      const findContact = (id: string) => bookOf(person.accountId).find(source, id);
      return getEntity(findContact, query.get('entityType'), query.get('entityId'));
    },
    'GET /entities.listByContactId': ({ person, query }) => {
      const contact = bookOf(person.accountId).find(query.get('integrationName'), query.get('contactId'));
      return { items: listEntities(contact) };
    },
  });

  return {
    bookOf,
    callLogs,
    tasks,
    async handle(request, response, address) {
      if (await connections.handle(request, response, address)) return true;
      const person = personOf(request);
      if (!person || !address.pathname.startsWith('/pendrel/')) return false;
      return route(request, response, address, address.pathname.slice('/pendrel'.length), person);
    },
  };
}
