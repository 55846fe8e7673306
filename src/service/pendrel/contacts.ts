/*
 * Serves the contact routes: lists, search, lookups by number, and changes. Reads filter the
 * account's shared book by the CRMs that the person has connected. Changes run through one helper
 * that checks the connection, alters the book and then touches the connection documents of
 * everyone in the account who uses that CRM. Data for a new or changed contact is checked against
 * the CRM before the book is altered.
 */
import { z } from 'zod';
import { zContactData, zContactScope } from '@/renderer/data';
import type { Person, ServiceContext } from '../backEnd';
import { type Route, route } from '../router';
import { checkContactData } from './checkContactData';
import type { Connections } from './connections';
import { type ContactBook, type ContactData, sortByLastName } from './contactBook';
import { contactNotFound, createProblem, notConnected } from './problems';
import { ofContact, ofIntegration } from './requestSchemas';
import { searchContacts } from './searchContacts';

const ofScope = z.object({ scope: zContactScope.optional() });
/**
 * Query values arrive as text, so "100" is turned into a number before the checks.
 */
const zCount = z.coerce.number().int().min(0);

/** A user sees only the contacts of the CRMs that they have connected. */
export function createContactRoutes(
  { documents, people }: ServiceContext,
  connections: Connections,
  bookOf: (accountId: string) => ContactBook,
): Route[] {
  // Any scope other than "all" and "team" gives the contacts that aren't the team's, and a contact
  // without the isTeam mark counts among those.
  const listContacts = (person: Person, scope = 'all') => {
    const sources = connections.namesOf(person);
    return bookOf(person.accountId).contacts.filter(
      ({ source, isTeam }) =>
        sources.includes(source) && (scope === 'all' || !!isTeam === (scope === 'team')),
    );
  };
  const findByNumber = (person: Person, number: string) => {
    const sources = connections.namesOf(person);
    return bookOf(person.accountId)
      .findByNumber(number)
      .filter(({ source }) => sources.includes(source));
  };
  // Returns the data so that it can stand as an argument of create or update. It therefore throws
  // before the book's method starts, which matters for update, as that takes the old contact out
  // first.
  const check = (name: string, data: ContactData) => {
    checkContactData(data, connections.getCrm(name));
    return data;
  };
  /** Colleagues share the CRM, so all of them hear of the change. */
  const change = <T>(person: Person, source: string, run: (book: ContactBook) => T): T => {
    // The connection is checked before the run, so a person without one learns that first,
    // whatever is wrong with the data.
    const connection = documents.get(`users/${person.uid}/integrations/${source}`);
    if (!connection) throw notConnected();
    if (connection.authenticationRequired) {
      throw createProblem(400, 'Invalid credentials', 'The CRM needs a new login', 'INVALID_CREDENTIALS');
    }
    // If this throws, the loop is skipped and nobody is told to read the contacts again.
    const result = run(bookOf(person.accountId));
    for (const each of people) {
      if (each.accountId === person.accountId && connections.namesOf(each).includes(source)) {
        connections.reportChange(each, source);
      }
    }
    return result;
  };

  return [
    route(
      'GET /pendrel/contacts.list',
      { query: ofScope.extend({ pageToken: zCount.default(0), limit: zCount.default(100) }) },
      ({ person, query }) => {
        // The page token is simply an offset. With 250 contacts and a limit of 100, the token 100
        // gives contacts 100 to 199 and the next token "200"; the page after that ends at 300,
        // past the list, so its token is null.
        const end = query.pageToken + query.limit;
        // The app can sort only the pages that it has, so they come in the user's order.
        const isByLastName = documents.get(`users/${person.uid}`)?.sortContactsBy === 'LAST_NAME';
        // The book's own order is by full name, so this list needs no sorting.
        const byFirstName = listContacts(person, query.scope);
        const contacts = isByLastName ? sortByLastName(byFirstName) : byFirstName;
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
    route('GET /pendrel/contacts.get', { query: ofContact }, ({ person, query }) => {
      // A contact of an unconnected CRM gets the same answer as one that doesn't exist.
      if (!connections.namesOf(person).includes(query.integrationName)) throw contactNotFound();
      return bookOf(person.accountId).find(query.integrationName, query.contactId);
    }),
    route(
      'GET /pendrel/contacts.listByPhoneNumber',
      { query: z.object({ phoneNumber: z.string() }) },
      ({ person, query }) => ({
        list: findByNumber(person, query.phoneNumber),
      }),
    ),
    route(
      'GET /pendrel/contacts.getPhoneNumberMap',
      { query: z.object({ phoneNumbers: z.string().or(z.array(z.string())).default([]) }) },
      ({ person, query }) => {
        // One pass over the book: an inbox asks for hundreds of numbers.
        const asked = new Set([query.phoneNumbers].flat());
        // Numbers that no visible contact has are left out of the map. A single number in the
        // query comes as a string and several as an array, and flat makes a list of either.
        const map: Record<string, string> = {};
        for (const { id, source, phoneNumbers } of listContacts(person)) {
          // The first contact in the book's order keeps a shared number. The numbers are compared
          // exactly as asked, without the clean-up that findByNumber does, so they must come in
          // the stored form.
          for (const { e164 } of phoneNumbers) if (asked.has(e164)) map[e164] ??= `${source}_${id}`;
        }
        return { map };
      },
    ),
    route(
      'POST /pendrel/contacts.create',
      { body: ofIntegration.extend({ data: zContactData }) },
      ({ person, body: { integrationName, data } }) =>
        change(person, integrationName, (book) => book.create(integrationName, check(integrationName, data))),
    ),
    route(
      'POST /pendrel/contacts.update',
      { body: ofContact.extend({ data: zContactData }) },
      ({ person, body: { integrationName, contactId, data } }) =>
        change(person, integrationName, (book) =>
          book.update(integrationName, contactId, check(integrationName, data)),
        ),
    ),
    route(
      'POST /pendrel/contacts.delete',
      { body: ofContact },
      ({ person, body: { integrationName, contactId } }) =>
        change(person, integrationName, (book) => void book.delete(integrationName, contactId)),
    ),
  ];
}
