import { z } from 'zod';
import type { BackEnd, ServiceContext } from '../backEnd';
import { Refusal } from '../http';
import { type Caller, openRoute, route } from '../router';
import { createRecordingRoutes } from './recordings';

export interface GatewayBackEnd extends BackEnd {
  /** What users reported through the feedback dialog, oldest first. */
  feedback: unknown[];
}

interface Options extends ServiceContext {
  createCustomToken(caller: Caller): string;
  createSignInLink(uid: string): string;
}

export function createGateway(context: Options): GatewayBackEnd {
  const { documents, push, keep } = context;
  const feedback = keep<unknown[]>('feedback', []);
  const eventPath = ({ accountId, channelId, sessionId }: Record<string, string>) =>
    `Accounts/${accountId}/channels/${channelId}/inbox-events/${sessionId}`;

  const routes = [
    openRoute('GET /gateway/health', () => ({ status: 'ok' })),
    route('POST /gateway/auth/firebase-token', (caller) => ({ token: context.createCustomToken(caller) })),
    route('POST /gateway/auth/sign-in-link', ({ person }) => ({ url: context.createSignInLink(person.uid) })),

    route(
      'POST /gateway/websocket/auth',
      { body: z.object({ socket_id: z.string() }) },
      ({ person, body }) => {
        const authorisation = push.authorise(body.socket_id, `private-encrypted-${person.uid}`, person);
        if (!authorisation) throw new Refusal(403, { message: 'Unknown socket' });
        return authorisation;
      },
    ),

    route('POST /gateway/feedback', { body: z.looseObject({}) }, ({ body }) => void feedback.push(body)),
    route('POST /gateway/sync', () => undefined),

    route(
      'PATCH /gateway/phone/:id/connection',
      { body: z.object({ isConnected: z.boolean(), isUserConfigured: z.boolean() }) },
      ({ person, params, body }) => {
        const { isConnected, isUserConfigured } = body;
        const path = `users/${person.uid}/phones/${params.id}`;
        if (!documents.get(path)) throw new Refusal(404, { message: 'No such phone' });
        documents.update(path, {
          state: isConnected ? 'REGISTER_SUCCESS' : 'UNREGISTER_SUCCESS',
          isDisconnectedByUser: !isConnected && isUserConfigured,
        });
      },
    ),

    ...createRecordingRoutes(context),

    route('DELETE /gateway/accounts/:accountId/channels/:channelId/inbox/:sessionId', ({ params }) => {
      documents.delete(eventPath(params));
    }),
    route(
      'DELETE /gateway/accounts/:accountId/channels/:channelId/inbox/:sessionId/recording',
      ({ params }) => {
        const path = eventPath(params);
        if (!documents.get(path)) throw new Refusal(404, { message: 'No such event' });
        documents.update(path, {
          'documentation.recording': { visual: { status: 'deleted' }, transcription: { status: 'deleted' } },
          'documentation.transcription': { status: 'deleted' },
        });
      },
    ),
  ];

  return { feedback, routes };
}
