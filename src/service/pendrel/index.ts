import { z } from 'zod';
import { type DorixContact, zContactData, zContactScope } from '@/renderer/data';
import type { BackEnd, Person, ServiceContext } from '../backEnd';
import { route, zId } from '../router';
import { Crms } from './Crms';
import { createCallLogRoutes } from './callLogRoutes';
import { Connections } from './connections';
import { ContactBook, createSortedContacts } from './contactBook';
import { getEntity, listEntities } from './entities';
import { notConnected } from './problems';
import { searchContacts } from './searchContacts';

const ofIntegration = z.object({ integrationName: zId });
const ofContact = ofIntegration.extend({ contactId: z.string() });
const ofScope = z.object({ scope: zContactScope.optional() });
const zCount = z.coerce.number().int().min(0);

export interface PendrelBackEnd extends BackEnd {
  bookOf(accountId: string): ContactBook;
  crms: Crms;
}

/** The integration platform: the only way to the CRMs. */
export function createPendrel(context: ServiceContext): PendrelBackEnd {
  const contactsByAccount = context.keep('contacts', new Map<string, DorixContact[]>());
  const crms = new Crms(context);
  const connections = new Connections(context);

  const bookOf = (accountId: string) => {
    const contacts = contactsByAccount.get(accountId) ?? createSortedContacts(accountId);
    contactsByAccount.set(accountId, contacts);
    return new ContactBook(accountId, contacts);
  };
  /** Only what the connected CRMs hold, and the team. */
  const listContacts = (person: Person, scope?: string) => {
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

  const routes = [
    route('POST /pendrel/streaming.start', () => undefined),

    route(
      'GET /pendrel/contacts.list',
      { query: ofScope.extend({ pageToken: zCount.default(0), limit: zCount.default(100) }) },
      ({ person, query }) => {
        const end = query.pageToken + query.limit;
        const contacts = listContacts(person, query.scope);
        return {
          list: contacts.slice(query.pageToken, end),
          nextPageToken: end < contacts.length ? String(end) : null,
        };
      },
    ),
    route(
      'GET /pendrel/contacts.search',
      { query: ofScope.extend({ query: z.string() }) },
      ({ person, query }) => ({
        list: searchContacts(listContacts(person, query.scope), query.query),
      }),
    ),
    route('GET /pendrel/contacts.get', { query: ofContact }, ({ person, query }) =>
      bookOf(person.accountId).find(query.integrationName, query.contactId),
    ),
    route(
      'GET /pendrel/contacts.listByPhoneNumber',
      { query: z.object({ phoneNumber: z.string() }) },
      ({ person, query }) => ({
        list: bookOf(person.accountId).findByNumber(query.phoneNumber),
      }),
    ),
    route(
      'GET /pendrel/contacts.getPhoneNumberMap',
      { query: z.object({ phoneNumbers: z.string().or(z.array(z.string())).default([]) }) },
      ({ person, query }) => {
        const book = bookOf(person.accountId);
        const map = [query.phoneNumbers].flat().flatMap((number) => {
          const [contact] = book.findByNumber(number);
          return contact ? [[number, `${contact.source}_${contact.id}`]] : [];
        });
        return { map: Object.fromEntries(map) };
      },
    ),
    route(
      'POST /pendrel/contacts.create',
      { body: ofIntegration.extend({ data: zContactData }) },
      ({ person, body: { integrationName, data } }) =>
        change(person, integrationName, (book) => book.create(integrationName, data)),
    ),
    route(
      'POST /pendrel/contacts.update',
      { body: ofContact.extend({ data: zContactData }) },
      ({ person, body: { integrationName, contactId, data } }) =>
        change(person, integrationName, (book) => book.update(integrationName, contactId, data)),
    ),
    route(
      'POST /pendrel/contacts.delete',
      { body: ofContact },
      ({ person, body: { integrationName, contactId } }) =>
        change(person, integrationName, (book) => book.delete(integrationName, contactId)),
    ),

    route(
      'GET /pendrel/users.integrations.getAuthSessionUrl',
      { query: ofIntegration.extend({ successUrl: z.url(), errorUrl: z.url() }) },
      ({ person, query: { integrationName, ...urls } }) => ({
        url: connections.createConsentUrl({ person, name: integrationName, ...urls }),
      }),
    ),
    route(
      'POST /pendrel/users.integrations.create',
      { body: ofIntegration.extend({ key: z.string(), apiUrl: z.string().optional() }) },
      ({ person, body }) => connections.connect(person, body.integrationName, body.key, body.apiUrl),
    ),
    route('POST /pendrel/users.integrations.delete', { body: ofIntegration }, ({ person, body }) =>
      connections.disconnect(person, body.integrationName),
    ),
    ...connections.routes,

    ...createCallLogRoutes(context, crms),
    route(
      'GET /pendrel/entities.get',
      { query: ofIntegration.extend({ entityType: z.string(), entityId: z.string() }) },
      ({ person, query }) => {
        const findContact = (id: string) => bookOf(person.accountId).find(query.integrationName, id);
        return getEntity(findContact, query.entityType, query.entityId);
      },
    ),
    route('GET /pendrel/entities.listByContactId', { query: ofContact }, ({ person, query }) => ({
      items: listEntities(bookOf(person.accountId).find(query.integrationName, query.contactId)),
    })),
  ];

  return { bookOf, crms, routes };
}
