/*
 * Decides whether a socket may listen to a private channel. Each route works out its own
 * condition, and `authorise` adds the common ones before it asks `push` for the signature.
 */
import { z } from 'zod';
import type { Person, ServiceContext } from '../backEnd';
import { Refusal } from '../http';
import { type Route, route } from '../router';

/**
 * Without slashes, the rest of the name stays a single segment when it is put into a document
 * path.
 */
const zSubscription = z.object({ socket_id: z.string(), channel_name: z.string().regex(/^private-[^/]+$/) });

/** Who may listen to which realtime channel. */
export function createPushRoutes({ documents, push }: ServiceContext): Route[] {
  function authorise(person: Person, body: z.output<typeof zSubscription>, isAllowed: boolean) {
    // An account names its channels itself, and could name one like somebody's call events.
    const isOfUser = body.channel_name.startsWith('private-encrypted-');
    // A refusal by `push.authorise`, which returns undefined, ends in the same 403 as a missing
    // right.
    const authorisation = isAllowed && !isOfUser && push.authorise(body.socket_id, body.channel_name, person);
    if (!authorisation) throw new Refusal(403, { message: 'Not your channel' });
    return authorisation;
  }
  return [
    route('POST /api/pusher/auth', { body: zSubscription }, ({ person, body }) => {
      // Removes only the first prefix: `private-abc` is looked up as channel `abc`.
      const id = body.channel_name.replace('private-', '');
      return authorise(person, body, !!documents.get(`Accounts/${person.accountId}/channels/${id}`));
    }),
    route('POST /api/v3/zelPBX/client/pusher/auth', { body: zSubscription }, ({ person, body }) =>
      authorise(person, body, body.channel_name.startsWith(`private-${person.accountId}-`)),
    ),
  ];
}
