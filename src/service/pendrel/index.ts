/*
 * Joins the parts behind the `/pendrel` routes. One map of contact lists, one `Crms` and one
 * `CallLogDrafts` are made here and handed to the route groups, so those work on the same objects.
 * The order matters: the drafts need the CRMs, and the connections need `bookOf`. Other back ends
 * reach the same state through the returned object.
 */
import { z } from 'zod';
import type { DorixContact } from '@/renderer/data';
import type { BackEnd, ServiceContext } from '../backEnd';
import type { Consents } from '../consent';
import { route } from '../router';
import { CallLogDrafts } from './CallLogDrafts';
import { Crms } from './Crms';
import { createCallLogRoutes } from './callLogRoutes';
import { createConnectionRoutes } from './connectionRoutes';
import { Connections } from './connections';
import { ContactBook, createSortedContacts } from './contactBook';
import { createContactRoutes } from './contacts';
import { getEntity, listEntities } from './entities';
import { ofContact, ofIntegration } from './requestSchemas';

export interface PendrelBackEnd extends BackEnd {
  bookOf(accountId: string): ContactBook;
  crms: Crms;
  callLogs: CallLogDrafts;
}

/** The integration platform: the only way to the CRMs. */
export function createPendrel(context: ServiceContext, consents: Consents): PendrelBackEnd {
  const contactsByAccount = context.keep('contacts', new Map<string, DorixContact[]>());
  const crms = new Crms(context);
  const callLogs = new CallLogDrafts(context, crms);

  const bookOf = (accountId: string) => {
    // The list is created when an account is first asked for and stored in the map by the next
    // line, so later books of that account wrap the same array. Without storing it, each call
    // would start from a new list.
    const contacts = contactsByAccount.get(accountId) ?? createSortedContacts(accountId);
    contactsByAccount.set(accountId, contacts);
    return new ContactBook(accountId, contacts);
  };

  const connections = new Connections(context, bookOf);

  const routes = [
    route('POST /pendrel/streaming.start', () => undefined),

    ...createContactRoutes(context, connections, bookOf),

    ...createConnectionRoutes(connections, consents),

    ...createCallLogRoutes(context, crms, callLogs),
    route(
      'GET /pendrel/entities.get',
      { query: ofIntegration.extend({ entityType: z.string(), entityId: z.string() }) },
      ({ person, query }) => {
        // The lookup is bound to the caller's account and the integration in the query, so
        // `getEntity` needs to know neither.
        const findContact = (id: string) => bookOf(person.accountId).find(query.integrationName, id);
        return getEntity(findContact, query.entityType, query.entityId);
      },
    ),
    route('GET /pendrel/entities.listByContactId', { query: ofContact }, ({ person, query }) => ({
      items: listEntities(bookOf(person.accountId).find(query.integrationName, query.contactId)),
    })),
  ];

  return { bookOf, crms, callLogs, routes };
}
