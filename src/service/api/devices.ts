import type { Documents, Person } from '../backEnd';
import { Refusal, type Route } from '../routes';

export interface SipLogin {
  id: string;
  username: string;
  password: string;
  sipServer: string;
  sipServerWebsocketUrl: string;
}

export function createDeviceRoutes(
  documents: Documents,
  credentialsFor: (webUserId: string) => SipLogin,
): Record<string, Route> {
  const describeExtension = ({ webUserId }: Person) => {
    const { id, ...sipCredentials } = credentialsFor(webUserId);
    return { id, type: 'REGISTER', alias: 'Parlona app', sipCredentials };
  };
  const findPhone = (person: Person, username: string | undefined) => {
    const path = `users/${person.uid}/phones`;
    const phone = documents.list(path).find(({ data }) => data.username === username);
    if (!phone) throw new Refusal(404, { message: 'No such phone' });
    return { path: `${path}/${phone.id}`, callerId: phone.data.callerId };
  };

  return {
    'GET /v3/devices': ({ person }) => {
      const { sipCredentials: _, ...extension } = describeExtension(person);
      const sim = { id: `sim-${person.webUserId}`, alias: 'Company SIM' };
      const mobile = { id: `mobile-${person.webUserId}`, type: 'MOBILE', alias: 'Mobile', sims: [sim] };
      return { items: [extension, mobile] };
    },
    'GET /v3/devices/app/desktop_app_register/:webUserId': ({ person, params }) => {
      if (params.webUserId !== person.webUserId) throw new Refusal(403, { message: 'Not your extension' });
      return { items: [describeExtension(person)] };
    },
    'POST /v3/devices/app': ({ person }) => describeExtension(person),

    'GET /v2/devices/:username/callerid': ({ person, params }) => ({
      value: findPhone(person, params.username).callerId ?? '',
    }),
    'PUT /v2/devices/:username/callerid': async ({ person, params, body }) => {
      const { value } = await body<{ value: string }>();
      documents.update(findPhone(person, params.username).path, { callerId: value.replace(/^\+/, '') });
    },
  };
}
