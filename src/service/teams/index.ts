import { randomUUID } from 'node:crypto';
import { z } from 'zod';
import type { BackEnd, Person, ServiceContext } from '../backEnd';
import type { Consents } from '../consent';
import { escapeHtml } from '../escapeHtml';
import { Refusal } from '../http';
import { type LoginBackEnd, TEAMS_PAGE } from '../login';
import { renderPage } from '../renderPage';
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

const renderRefusal = ({ email }: Person, loginAddress: string) =>
  renderPage(
    'Microsoft Teams',
    `<h1>Somebody else is signed in</h1>
    <p>Microsoft Teams is to be connected for another user than ${escapeHtml(email)}, who is signed in here.</p>
    <p><a href="${escapeHtml(loginAddress)}">Sign in as that user</a></p>`,
  );

const redirect = (location: string) => new Response(null, { status: 303, headers: { location } });
const sendPage = (html: string, status: number) =>
  new Response(html, { status, headers: { 'content-type': 'text/html; charset=utf-8' } });

const SCOPE = 'User.Read Presence.Read.All Presence.ReadWrite';

/** The connection to Microsoft Teams: a credential in the REST API on the zel PBX, a document on the classic one. */
export function createTeams(
  { documents, people, keep }: ServiceContext,
  consents: Consents,
  login: LoginBackEnd,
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
      openRoute(
        `GET ${TEAMS_PAGE}`,
        { query: z.object({ targetWebuserId: z.string() }) },
        async ({ query, request }) => {
          const page = `http://${request.headers.host}${TEAMS_PAGE}?${new URLSearchParams(query)}`;
          const uid = await login.readSession(request);
          const person = people.find((each) => each.uid === uid);
          if (!person) return redirect(login.createLoginAddress(page));
          if (person.accountId + person.webUserId !== query.targetWebuserId) {
            return sendPage(renderRefusal(person, login.createLoginAddress(page, 'login')), 403);
          }
          return askForConsent(person, () =>
            credentials.set(person.uid, { id: randomUUID(), failed: false, scope: SCOPE }),
          );
        },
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
