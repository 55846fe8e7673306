import { z } from 'zod';
import type { BackEnd, ServiceContext } from '../backEnd';
import { Refusal } from '../http';
import { type Caller, openRoute, route } from '../router';
import { createRecordingRoutes } from './recordings';
import { createSmartAnswersRoutes } from './smartAnswers';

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
    ...createSmartAnswersRoutes(context),
  ];

  return { feedback, routes };
}
