import { z } from 'zod';
import type { DorixContact } from '@/renderer/data';
import type { BackEnd, ServiceContext } from '../backEnd';
import { route, zId } from '../router';
import { Crms } from './Crms';
import { createCallLogRoutes } from './callLogRoutes';
import { Connections } from './connections';
import { ContactBook, createSortedContacts } from './contactBook';
import { createContactRoutes } from './contacts';
import { getEntity, listEntities } from './entities';

const ofIntegration = z.object({ integrationName: zId });
const ofContact = ofIntegration.extend({ contactId: z.string() });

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

  const routes = [
    route('POST /pendrel/streaming.start', () => undefined),

    ...createContactRoutes(context, connections, bookOf),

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
