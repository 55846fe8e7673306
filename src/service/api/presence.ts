/*
 * Lets people change their own presence: do not disturb, a follow-up time, and whether they are
 * logged in to a channel. Each handler first compares the web user ID in the path with the
 * signed-in person, then hands the change to `presence`, which the handlers share. Nothing is
 * stored here.
 */
import { z } from 'zod';
import type { Person, ServiceContext } from '../backEnd';
import { Refusal } from '../http';
import { type Route, route } from '../router';

const MAX_FOLLOW_UP_MS = 24 * 60 * 60_000;

const zSwitch = z.object({ value: z.boolean() });

/**
 * Has to run before any change, since the path may name anybody.
 */
const checkSelf = (person: Person, webUserId: string) => {
  if (person.webUserId !== webUserId) throw new Refusal(403, { message: 'Only your own presence' });
};

export function createPresenceRoutes({ documents, presence }: ServiceContext): Route[] {
  return [
    route(
      'PUT /api/v3/users/:webUserId/presence/activities/dnd',
      { body: zSwitch },
      ({ person, params, body }) => {
        checkSelf(person, params.webUserId);
        presence.setDnd(person, body.value);
      },
    ),
    route(
      'PUT /api/v3/users/:webUserId/presence/activities/follow-up',
      { body: z.object({ validUntil: z.iso.datetime({ offset: true }) }) },
      ({ person, params, body }) => {
        checkSelf(person, params.webUserId);
        // The offset is resolved here: 12:00+02:00 and 10:00Z give the same instant, so the limit
        // below compares plain milliseconds.
        const validUntil = new Date(body.validUntil);
        if (validUntil.getTime() > Date.now() + MAX_FOLLOW_UP_MS)
          throw new Refusal(400, { message: 'Too late' });
        presence.setFollowUp(person, validUntil);
      },
    ),
    route('DELETE /api/v3/users/:webUserId/presence/activities/follow-up', ({ person, params }) => {
      checkSelf(person, params.webUserId);
      // Null in place of a date ends the follow-up.
      presence.setFollowUp(person, null);
    }),
    route(
      'PUT /api/v3/users/:webUserId/presence/channels/:channelId/loggedIn',
      { body: zSwitch },
      ({ person, params, body }) => {
        checkSelf(person, params.webUserId);
        // The path is built from the person's own account and ID, so a channel of another account
        // is answered like one they don't belong to.
        const path = `Accounts/${person.accountId}/channels/${params.channelId}/member-infos/${person.webUserId}`;
        if (!documents.get(path)) throw new Refusal(404, { message: 'Not a member of this channel' });
        presence.setDialedIn(person, params.channelId, body.value);
      },
    ),
  ];
}
