/*
 * Puts together the gateway's routes: a few small ones for health, sign-in, socket authorisation
 * and feedback, and those that the phone, recording and smart-answer modules build from the same
 * context. Only the health route here is an open one; handlers that need to know the caller get a
 * person from `route`.
 */
import { z } from 'zod';
import type { BackEnd, DeletesEvents, ServiceContext } from '../backEnd';
import { Refusal } from '../http';
import { type Caller, openRoute, route } from '../router';
import { createPhoneRoutes } from './phones';
import { createRecordingRoutes } from './recordings';
import { createSmartAnswersRoutes } from './smartAnswers';

export interface GatewayBackEnd extends BackEnd {
  /** What users reported through the feedback dialog, oldest first. */
  feedback: unknown[];
}

interface Options extends ServiceContext, DeletesEvents {
  createCustomToken(caller: Caller): string;
  createSignInLink(uid: string): string;
}

export function createGateway(context: Options): GatewayBackEnd {
  const { push, keep } = context;
  // The feedback route appends to this very array, which is also returned, so it has to stay the
  // same object.
  const feedback = keep<unknown[]>('feedback', []);

  const routes = [
    openRoute('GET /gateway/health', () => ({ status: 'ok' })),
    route('POST /gateway/auth/firebase-token', (caller) => ({ token: context.createCustomToken(caller) })),
    route('POST /gateway/auth/sign-in-link', ({ person }) => ({ url: context.createSignInLink(person.uid) })),

    route(
      'POST /gateway/websocket/auth',
      { body: z.object({ socket_id: z.string() }) },
      ({ person, body }) => {
        // The channel name is built from the caller's own uid and not taken from the request, so
        // nobody can ask for another person's channel.
        const authorisation = push.authorise(body.socket_id, `private-encrypted-${person.uid}`, person);
        if (!authorisation) throw new Refusal(403, { message: 'Unknown socket' });
        return authorisation;
      },
    ),

    route('POST /gateway/feedback', { body: z.looseObject({}) }, ({ body }) => void feedback.push(body)),
    route('POST /gateway/sync', () => undefined),

    ...createPhoneRoutes(context),
    ...createRecordingRoutes(context),
    ...createSmartAnswersRoutes(context),
  ];

  return { feedback, routes };
}
