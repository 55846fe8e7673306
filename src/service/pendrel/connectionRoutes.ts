/*
 * Offers two ways to connect a CRM, by a consent page or by a key, and one way to disconnect it.
 * Both ways first look the CRM up and make sure that no working connection exists, and both end in
 * the same connect call. With consent that call waits for the user's approval; with a key it
 * follows at once if the key is accepted.
 */
import { z } from 'zod';
import type { Consents } from '../consent';
import { type Route, route } from '../router';
import type { Connections } from './connections';
import { createProblem } from './problems';
import { ofIntegration } from './requestSchemas';

const MIN_KEY_LENGTH = 4;

export const createConnectionRoutes = (connections: Connections, consents: Consents): Route[] => [
  route(
    'GET /pendrel/users.integrations.getAuthSessionUrl',
    {
      query: ofIntegration.extend({
        successUrl: z.url(),
        errorUrl: z.url(),
        domainModifier: z.string().optional(),
      }),
    },
    ({ person, query: { integrationName, domainModifier, successUrl, errorUrl } }) => {
      // An unknown name throws here, before any consent is asked for.
      const { displayName } = connections.getCrm(integrationName);
      connections.checkUnconnected(person, integrationName);
      const url = consents.ask({
        person,
        integrationName,
        party: displayName,
        access: 'read and change your contacts',
        // Nothing is stored until this runs; asking for the URL alone leaves the user unconnected.
        onAllow: () => connections.connect(person, integrationName, domainModifier),
        successUrl,
        errorUrl,
      });
      return { url };
    },
  ),
  // The CRMs take any key but a very short one and one that says "wrong".
  route(
    'POST /pendrel/users.integrations.create',
    { body: ofIntegration.extend({ key: z.string(), apiUrl: z.string().optional() }) },
    ({ person, body: { integrationName, key, apiUrl = '' } }) => {
      const { configurationValues } = connections.getCrm(integrationName);
      connections.checkUnconnected(person, integrationName);
      // Where a CRM has no key, the secret is part of its address.
      const secret = configurationValues.includes('key') ? key : apiUrl;
      // A secret of three characters is refused and one of four passes, unless it contains "wrong"
      // in any case, such as "MyWrongKey". A missing apiUrl became an empty string above, so it
      // fails by its length.
      if (secret.length < MIN_KEY_LENGTH || /wrong/i.test(secret)) {
        throw createProblem(400, 'Invalid credentials', 'The CRM refused the key', 'INVALID_CREDENTIALS');
      }
      connections.connect(person, integrationName, apiUrl);
    },
  ),
  route('POST /pendrel/users.integrations.delete', { body: ofIntegration }, ({ person, body }) =>
    connections.disconnect(person, body.integrationName),
  ),
];
