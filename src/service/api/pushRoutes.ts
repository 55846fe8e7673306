import type { IncomingMessage } from 'node:http';
import type { Documents, Person } from '../backEnd';
import { readForm } from '../http';
import type { PushBackEnd } from '../push';
import { Refusal, type Route } from '../routes';

/** Who may listen to which realtime channel. */
export function createPushRoutes(documents: Documents, push: PushBackEnd): Record<string, Route> {
  async function authorise(
    person: Person,
    request: IncomingMessage,
    isAllowed: (channel: string) => boolean,
  ) {
    const form = await readForm(request);
    const channel = form.get('channel_name') ?? '';
    const authorisation = isAllowed(channel) && push.authorise(form.get('socket_id') ?? '', channel, person);
    if (!authorisation) throw new Refusal(403, { message: 'Not your channel' });
    return authorisation;
  }
  return {
    'POST /pusher/auth': ({ person, request }) =>
      authorise(person, request, (channel) => {
        const id = channel.replace(/^private-/, '');
        return (
          channel.startsWith('private-') && !!documents.get(`Accounts/${person.accountId}/channels/${id}`)
        );
      }),
    'POST /v3/zelPBX/client/pusher/auth': ({ person, request }) =>
      authorise(person, request, (channel) => channel.startsWith(`private-${person.accountId}-`)),
  };
}
