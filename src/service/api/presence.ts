import type { Documents, Person } from '../backEnd';
import { Refusal, type Route } from '../routes';

const checkSelf = (person: Person, webUserId: string | undefined) => {
  if (person.webUserId !== webUserId) throw new Refusal(403, { message: 'Only your own presence' });
};

export function createPresenceRoutes(documents: Documents): Record<string, Route> {
  const setStatus = (person: Person, zelPbxStatus: string, fields: Record<string, unknown>) =>
    documents.update(`Accounts/${person.accountId}/webusers/${person.webUserId}`, {
      zelPbxStatus,
      zelPbxStatusLastUpdatedAt: new Date(),
      zelPbxStatusValidUntil: null,
      ...fields,
    });

  return {
    'PUT /v3/users/:webUserId/presence/activities/dnd': async ({ person, params, body }) => {
      checkSelf(person, params.webUserId);
      const { value } = await body<{ value: boolean }>();
      setStatus(person, value ? 'DND' : 'ONLINE', { dnd: { isActive: value } });
    },
    'PUT /v3/users/:webUserId/presence/activities/follow-up': async ({ person, params, body }) => {
      checkSelf(person, params.webUserId);
      const validUntil = new Date((await body<{ validUntil: string }>()).validUntil);
      const followUp = { isActive: true, validUntil };
      setStatus(person, 'FOLLOW_UP', { followUp, zelPbxStatusValidUntil: validUntil });
    },
    'DELETE /v3/users/:webUserId/presence/activities/follow-up': ({ person, params }) => {
      checkSelf(person, params.webUserId);
      setStatus(person, 'ONLINE', { followUp: { isActive: false, validUntil: null } });
    },
    'PUT /v3/users/:webUserId/presence/channels/:channelId/loggedIn': async ({ person, params, body }) => {
      checkSelf(person, params.webUserId);
      const { value } = await body<{ value: boolean }>();
      const path = `Accounts/${person.accountId}/channels/${params.channelId}/member-infos/${person.webUserId}`;
      if (!documents.get(path)) throw new Refusal(404, { message: 'Not a member of this channel' });
      documents.update(path, { dialedIn: value });
    },
  };
}
