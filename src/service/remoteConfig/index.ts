/*
 * Answers like Firebase Remote Config: a fetch returns all values with their version, and an open
 * stream hears when the version rises. The stream carries only the number, so a page has to fetch
 * again to get the values. `set` and both operations share the values, the version and the set of
 * followers.
 */
import { z } from 'zod';
import type { BackEnd } from '../backEnd';
import { Refusal } from '../http';
import { openRoute } from '../router';

export interface RemoteConfigBackEnd extends BackEnd {
  /** Open pages take the new value over by themselves within seconds. */
  set(key: string, value: string): void;
}

type Follower = ReadableStreamDefaultController<Uint8Array>;

/** Everything that isn't set here has its default in the front end. */
export function createRemoteConfig(): RemoteConfigBackEnd {
  const values: Record<string, string> = { NEW_ZEL_TRANSFER: '100' };
  const followers = new Set<Follower>();
  // Browsers remember the last version, so it has to rise over restarts too.
  let version = Math.floor(Date.now() / 1000);

  const tell = (follower: Follower) =>
    follower.enqueue(Buffer.from(JSON.stringify({ latestTemplateVersionNumber: version })));

  function follow(knownVersion: number) {
    let follower: Follower;
    const stream = new ReadableStream({
      start(controller) {
        follower = controller;
        followers.add(follower);
        // A page that is already behind is told at once; otherwise a change made between its fetch
        // and this stream would stay unnoticed until the next one.
        if (knownVersion < version) tell(follower);
      },
      // A follower has to go when its page leaves, since `enqueue` on a cancelled stream throws
      // and would stop the loop in `set`.
      cancel: () => void followers.delete(follower),
    });
    return new Response(stream, { headers: { 'content-type': 'application/json' } });
  }

  return {
    set(key, value) {
      values[key] = value;
      // Raised before the loop, because `tell` reads the current number.
      version++;
      for (const follower of followers) tell(follower);
    },
    routes: [
      openRoute(
        'POST /v1/projects/:project/namespaces/:operation',
        { body: z.object({ lastKnownVersionNumber: z.coerce.number().default(0) }) },
        ({ params, body }) => {
          if (params.operation === 'firebase:streamFetchInvalidations')
            return follow(body.lastKnownVersionNumber);
          if (params.operation !== 'firebase:fetch') throw new Refusal(404, { message: 'No such operation' });
          return Response.json(
            { entries: values, state: 'UPDATE', templateVersion: String(version) },
            { headers: { etag: `"${version}"` } },
          );
        },
      ),
    ],
  };
}
