import type { BackEnd } from '../backEnd';
import { sendJson } from '../http';

export interface RemoteConfigBackEnd extends BackEnd {
  values: Record<string, string>;
}

/** Everything that isn't set here has its default in the front end. */
export function createRemoteConfig(): RemoteConfigBackEnd {
  const backEnd: RemoteConfigBackEnd = {
    values: { NEW_ZEL_TRANSFER: '100' },
    handle(_request, response, { pathname }) {
      if (!/^\/v1\/projects\/[^/]+\/namespaces\/firebase:fetch$/.test(decodeURIComponent(pathname)))
        return false;
      const entries = JSON.stringify(backEnd.values);
      response.setHeader('etag', `"${Buffer.from(entries).toString('base64url').slice(-24)}"`);
      return sendJson(response, { entries: backEnd.values, state: 'UPDATE', templateVersion: '1' });
    },
  };
  return backEnd;
}
