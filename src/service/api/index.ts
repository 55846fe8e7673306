import type { BackEnd, ServiceContext } from '../backEnd';
import { readForm } from '../http';
import type { PushBackEnd } from '../push';
import { createRouter, Refusal } from '../routes';

interface Options extends ServiceContext {
  push: PushBackEnd;
}

export function createApi(context: Options): BackEnd {
  const { documents, push } = context;
  const blocked = new Map<string, Set<string>>();

  const route = createRouter({
    'POST /pusher/auth': async ({ person, request }) => {
      const form = await readForm(request);
      const channel = form.get('channel_name') ?? '';
      const isMember = documents.get(
        `Accounts/${person.accountId}/channels/${channel.replace('private-', '')}`,
      );
      const authorisation = isMember && push.authorise(form.get('socket_id') ?? '', channel, person);
      if (!authorisation) throw new Refusal(403, { message: 'Not your channel' });
      return authorisation;
    },
    'POST /v3/zelPBX/client/pusher/auth': async ({ person, request }) => {
      const form = await readForm(request);
      const channel = form.get('channel_name') ?? '';
      const isOwn = channel.startsWith(`private-${person.accountId}-`);
      const authorisation = isOwn && push.authorise(form.get('socket_id') ?? '', channel, person);
      if (!authorisation) throw new Refusal(403, { message: 'Not your call' });
      return authorisation;
    },
  });
  void blocked;

  return {
    async handle(request, response, url) {
      if (!url.pathname.startsWith('/api/')) return false;
      const person = context.personOf(request);
      return !!person && route(request, response, url, url.pathname.slice('/api'.length), person);
    },
  };
}
