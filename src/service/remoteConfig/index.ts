import type { ServerResponse } from 'node:http';
import type { BackEnd } from '../backEnd';
import { readJson, sendJson } from '../http';

export interface RemoteConfigBackEnd extends BackEnd {
  /** Open pages take the new value over by themselves within seconds. */
  set(key: string, value: string): void;
}

/** Everything that isn't set here has its default in the front end. */
export function createRemoteConfig(): RemoteConfigBackEnd {
  const values: Record<string, string> = { NEW_ZEL_TRANSFER: '100' };
  const followers = new Set<ServerResponse>();
  // Browsers remember the last version, so it has to rise over restarts too.
  let version = Math.floor(Date.now() / 1000);

  const tell = (follower: ServerResponse) =>
    follower.write(JSON.stringify({ latestTemplateVersionNumber: version }));

  return {
    set(key, value) {
      values[key] = value;
      version++;
      for (const follower of followers) tell(follower);
    },
    async handle(request, response, { pathname }) {
      const path = decodeURIComponent(pathname);
      const [, operation] = /^\/v1\/projects\/[^/]+\/namespaces\/firebase:(\w+)$/.exec(path) ?? [];
      if (operation === 'fetch') {
        response.setHeader('etag', `"${version}"`);
        return sendJson(response, { entries: values, state: 'UPDATE', templateVersion: String(version) });
      }
      if (operation !== 'streamFetchInvalidations') return false;
      response.writeHead(200, { 'content-type': 'application/json' }).flushHeaders();
      followers.add(response);
      const { lastKnownVersionNumber } = await readJson<{ lastKnownVersionNumber?: string }>(request);
      if (Number(lastKnownVersionNumber ?? 0) < version) tell(response);
      response.on('close', () => followers.delete(response));
      return true;
    },
  };
}
