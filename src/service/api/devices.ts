/*
 * Tells the app which devices a person has and lets it read or change the caller ID of a phone.
 * Handlers work from the signed-in person: the device lists and SIP credentials derive from their
 * web user ID, and phones are looked up below their own user document. A web user ID in the path
 * is only compared with theirs.
 */
import { z } from 'zod';
import type { Person, ServiceContext } from '../backEnd';
import { Refusal } from '../http';
import type { SipCredentials } from '../pbx/zel/credentials';
import { type Route, route } from '../router';

export function createDeviceRoutes(
  { documents }: ServiceContext,
  credentialsFor: (webUserId: string) => SipCredentials,
): Route[] {
  const describeExtension = ({ webUserId }: Person) => {
    // Takes the ID out of the credentials, so it appears once beside them and not again inside
    // `sipCredentials`.
    const { id, ...sipCredentials } = credentialsFor(webUserId);
    return { id, type: 'REGISTER', alias: 'Parlona app', sipCredentials };
  };
  // Searches only the person's own phones, so somebody else's username ends in the same 404 as an
  // unknown one. The path serves the update, the caller ID the reading.
  const findPhone = (person: Person, username: string) => {
    const path = `users/${person.uid}/phones`;
    const phone = documents.list(path).find(({ data }) => data.username === username);
    if (!phone) throw new Refusal(404, { message: 'No such phone' });
    return { path: `${path}/${phone.id}`, callerId: phone.data.callerId };
  };

  return [
    route('GET /api/v3/devices', ({ person }) => {
      // The general list must not carry SIP credentials, so they are dropped here.
      const { sipCredentials: _, ...extension } = describeExtension(person);
      const sim = { id: `sim-${person.webUserId}`, alias: 'Company SIM' };
      const mobile = { id: `mobile-${person.webUserId}`, type: 'MOBILE', alias: 'Mobile', sims: [sim] };
      return { items: [extension, mobile] };
    }),
    route('GET /api/v3/devices/app/desktop_app_register/:webUserId', ({ person, params }) => {
      if (params.webUserId !== person.webUserId) throw new Refusal(403, { message: 'Not your extension' });
      return { items: [describeExtension(person)] };
    }),
    route(
      'POST /api/v3/devices/app',
      { body: z.object({ appExtensionType: z.string(), owner: z.string() }) },
      ({ person }) => describeExtension(person),
    ),

    route('GET /api/v2/devices/:username/callerid', ({ person, params }) => ({
      value: findPhone(person, params.username).callerId ?? '',
    })),
    route(
      'PUT /api/v2/devices/:username/callerid',
      { body: z.object({ value: z.string() }) },
      ({ person, params, body }) => {
        // Numbers are stored without the leading plus: `+4930123` becomes `4930123`, and that is
        // what the GET route returns.
        documents.update(findPhone(person, params.username).path, {
          callerId: body.value.replace(/^\+/, ''),
        });
      },
    ),
  ];
}
