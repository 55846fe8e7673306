import type { IncomingMessage } from 'node:http';
import type { BackEnd, Person, ServiceContext } from '../backEnd';
import { readForm, sendJson } from '../http';
import type { PushBackEnd } from '../push';
import { createRouter, Refusal } from '../routes';

export interface GatewayBackEnd extends BackEnd {
  /** What users reported through the feedback dialog, oldest first. */
  feedback: unknown[];
}

interface Options extends ServiceContext {
  push: PushBackEnd;
  createCustomToken(request: IncomingMessage): string;
  createSignInLink(uid: string): string;
}

export function createGateway(context: Options): GatewayBackEnd {
  const { documents, push } = context;
  const feedback: unknown[] = [];
  const eventPath = ({ accountId, channelId, sessionId }: Record<string, string>) =>
    `Accounts/${accountId}/channels/${channelId}/inbox-events/${sessionId}`;
  const checkAccount = (person: Person, accountId: string | undefined) => {
    if (person.accountId !== accountId) throw new Refusal(403, { message: 'Not your account' });
  };

  const route = createRouter({
    'POST /auth/firebase-token': ({ request }) => ({ token: context.createCustomToken(request) }),
    'POST /auth/sign-in-link': ({ person }) => ({ url: context.createSignInLink(person.uid) }),

    'POST /websocket/auth': async ({ person, request }) => {
      const socketId = (await readForm(request)).get('socket_id') ?? '';
      const authorisation = push.authorise(socketId, `private-encrypted-${person.uid}`, person);
      if (!authorisation) throw new Refusal(403, { message: 'Unknown socket' });
      return authorisation;
    },

    'POST /feedback': async ({ body }) => void feedback.push(await body()),
    'POST /sync': () => undefined,

    'PATCH /phone/:id/connection': async ({ person, params, body }) => {
      const { isConnected, isUserConfigured } = await body<{
        isConnected: boolean;
        isUserConfigured: boolean;
      }>();
      documents.update(`users/${person.uid}/phones/${params.id}`, {
        state: isConnected ? 'REGISTER_SUCCESS' : 'UNREGISTER_SUCCESS',
        isDisconnectedByUser: !isConnected && isUserConfigured,
      });
    },

    'GET /recording/:channelId/:sessionId': ({ params }) => ({
      url: `${context.url}/content/recordings/${params.channelId}/${params.sessionId}.wav`,
    }),

    'DELETE /accounts/:accountId/channels/:channelId/inbox/:sessionId': ({ person, params }) => {
      checkAccount(person, params.accountId);
      documents.delete(eventPath(params));
    },
    'DELETE /accounts/:accountId/channels/:channelId/inbox/:sessionId/recording': ({ person, params }) => {
      checkAccount(person, params.accountId);
      const path = eventPath(params);
      if (!documents.get(path)) throw new Refusal(404, { message: 'No such event' });
      documents.update(path, {
        'documentation.recording': { visual: { status: 'deleted' }, transcription: { status: 'deleted' } },
        'documentation.transcription': { status: 'deleted' },
      });
    },
  });

  return {
    feedback,
    async handle(request, response, url) {
      if (url.pathname === '/gateway/health') return sendJson(response, { status: 'ok' });
      if (!url.pathname.startsWith('/gateway/')) return false;
      const person = context.personOf(request);
      return !!person && route(request, response, url, url.pathname.slice('/gateway'.length), person);
    },
  };
}
