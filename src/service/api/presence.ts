import { z } from 'zod';
import type { Person, ServiceContext } from '../backEnd';
import { Refusal } from '../http';
import { type Route, route } from '../router';

const zSwitch = z.object({ value: z.boolean() });

const checkSelf = (person: Person, webUserId: string) => {
  if (person.webUserId !== webUserId) throw new Refusal(403, { message: 'Only your own presence' });
};

export function createPresenceRoutes({ documents }: ServiceContext): Route[] {
  const setStatus = (person: Person, zelPbxStatus: string, fields: Record<string, unknown>) =>
    documents.update(`Accounts/${person.accountId}/webusers/${person.webUserId}`, {
      zelPbxStatus,
      zelPbxStatusLastUpdatedAt: new Date(),
      zelPbxStatusValidUntil: null,
      ...fields,
    });

  return [
    route(
      'PUT /api/v3/users/:webUserId/presence/activities/dnd',
      { body: zSwitch },
      ({ person, params, body }) => {
        checkSelf(person, params.webUserId);
        setStatus(person, body.value ? 'DND' : 'ONLINE', { dnd: { isActive: body.value } });
      },
    ),
    route(
      'PUT /api/v3/users/:webUserId/presence/activities/follow-up',
      { body: z.object({ validUntil: z.iso.datetime({ offset: true }) }) },
      ({ person, params, body }) => {
        checkSelf(person, params.webUserId);
        const validUntil = new Date(body.validUntil);
        const followUp = { isActive: true, validUntil };
        setStatus(person, 'FOLLOW_UP', { followUp, zelPbxStatusValidUntil: validUntil });
      },
    ),
    route('DELETE /api/v3/users/:webUserId/presence/activities/follow-up', ({ person, params }) => {
      checkSelf(person, params.webUserId);
      setStatus(person, 'ONLINE', { followUp: { isActive: false, validUntil: null } });
    }),
    route(
      'PUT /api/v3/users/:webUserId/presence/channels/:channelId/loggedIn',
      { body: zSwitch },
      ({ person, params, body }) => {
        checkSelf(person, params.webUserId);
        const path = `Accounts/${person.accountId}/channels/${params.channelId}/member-infos/${person.webUserId}`;
        if (!documents.get(path)) throw new Refusal(404, { message: 'Not a member of this channel' });
        documents.update(path, { dialedIn: body.value });
      },
    ),
  ];
}
