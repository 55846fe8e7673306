import { randomUUID } from 'node:crypto';
import { z } from 'zod';
import type { BackEnd, Person, ServiceContext } from '../backEnd';
import type { Consents } from '../consent';
import { Refusal } from '../http';
import { openRoute, route } from '../router';

interface TeamsCredential {
  id: string;
  failed: boolean;
  scope: string | null;
}

export interface TeamsBackEnd extends BackEnd {
  /** Of the zel PBX, by user id. */
  credentials: Map<string, TeamsCredential>;
}

const SCOPE = 'User.Read Presence.Read.All Presence.ReadWrite';

/** The connection to Microsoft Teams: a credential in the REST API on the zel PBX, a document on the classic one. */
export function createTeams(
  { documents, people, keep }: ServiceContext,
  consents: Consents,
  personOfToken: (idToken: string) => Person | undefined,
): TeamsBackEnd {
  const credentials = keep('teamsCredentialByUser', new Map<string, TeamsCredential>());

  function askForConsent(person: Person | undefined, onAllow: (uid: string) => void) {
    if (!person) throw new Refusal(401, { message: 'Unknown user' });
    const address = consents.ask({
      person,
      integrationName: 'MICROSOFT_TEAMS',
      party: 'Microsoft Teams',
      access: 'read and set your status',
      onAllow: () => onAllow(person.uid),
    });
    return Response.redirect(address, 303);
  }

  return {
    credentials,
    routes: [
      // The web site would ask for its own login here; on this machine anybody may sign in as anybody.
      openRoute(
        'GET /web-app/external-presence/microsoft/redirect',
        { query: z.object({ targetWebuserId: z.string() }) },
        ({ query }) =>
          askForConsent(
            people.find(({ accountId, webUserId }) => accountId + webUserId === query.targetWebuserId),
            (uid) => credentials.set(uid, { id: randomUUID(), failed: false, scope: SCOPE }),
          ),
      ),
      route('GET /api/v3/external-presence/microsoft/credentials', ({ person }) =>
        [credentials.get(person.uid) ?? []].flat(),
      ),
      route('DELETE /api/v3/external-presence/microsoft/credentials/:id', ({ person, params }) => {
        if (credentials.get(person.uid)?.id === params.id) credentials.delete(person.uid);
      }),

      openRoute(
        'GET /presence-connector/oauth/start',
        { query: z.object({ token: z.string() }) },
        ({ query }) =>
          askForConsent(personOfToken(query.token), (uid) =>
            documents.set(`MicrosoftPresenceConnector/${uid}`, {
              accessToken: randomUUID(),
              refreshToken: randomUUID(),
            }),
          ),
      ),
    ],
  };
}
