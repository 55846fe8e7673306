/*
 * Answers questions about an account's channels: their numbers, members with devices, settings and
 * today's figures. Paths are built from the caller's own account, so a channel id of another
 * account isn't found there. Only the route for devices writes, and the `endpointIds` it stores
 * are what the list of members turns back into device ids.
 */
import { z } from 'zod';
import { measureToday, THRESHOLD_SECONDS } from '../accounts/contactCenterFigures';
import type { Person, ServiceContext } from '../backEnd';
import { NUMBER_ALIASES } from '../demo/channels';
import { Refusal } from '../http';
import { type Route, route, zId } from '../router';

interface MemberInfo {
  webuserId: string;
  /** SIP user names: the web user's id followed by the device's, such as `w101e0`. */
  endpointIds?: string[];
}

/** What the accounts aim at: seconds for times, percent for rates. */
const TARGETS = {
  avgWaitingTimeOfAllCallsMs: { target: 30 },
  avgWaitingTimeOfAcceptedCallsMs: { target: 20 },
  avgHandlingTimeMs: { target: 240 },
  waitTimeMaxMs: { target: 120 },
  availabilityRatePercent: { target: 90 },
  belowThresholdRatePercent: { target: 80, threshold: THRESHOLD_SECONDS },
};

export function createChannelRoutes({ documents }: ServiceContext): Route[] {
  const channelsOf = ({ accountId }: Person) => `Accounts/${accountId}/channels`;
  // Without this check an unknown channel would get an answer that looks real, such as `variables:
  // false` or no waiting calls.
  const checkChannel = (person: Person, channelId: string) => {
    if (!documents.get(`${channelsOf(person)}/${channelId}`)) {
      throw new Refusal(404, { message: 'No such channel' });
    }
  };

  return [
    route('GET /api/v2/numbers', ({ person }) => ({
      items: documents
        .list(channelsOf(person))
        .flatMap(({ data }) => (data.phoneNumbers ?? []) as string[])
        .map((number) => ({ number, endpointAlias: NUMBER_ALIASES.get(number) })),
    })),
    route('GET /api/v3/acds', ({ person }) => ({
      items: documents.list(channelsOf(person)).map(({ id }) => ({
        id,
        users: documents.list(`${channelsOf(person)}/${id}/member-infos`).map(({ data }) => {
          // The cast checks nothing at run time. A member without `endpointIds` gets an empty list
          // of devices.
          const { webuserId, endpointIds = [] } = data as unknown as MemberInfo;
          // Takes the user's id out of the endpoint: `w101e0` of user `w101` becomes `e0`.
          return { id: webuserId, deviceIds: endpointIds.map((endpoint) => endpoint.replace(webuserId, '')) };
        }),
      })),
    })),
    route(
      'PUT /api/v3/acds/:channelId/users/:webUserId/devices',
      { body: z.object({ deviceIds: z.array(z.string()) }) },
      ({ person, params, body }) => {
        const path = `${channelsOf(person)}/${params.channelId}/member-infos/${params.webUserId}`;
        if (!documents.get(path)) throw new Refusal(404, { message: 'Not a member of this channel' });
        // Puts the user's id back in front, so `e0` for `w101` is stored as `w101e0`. The new list
        // replaces the old one, and with an empty one `takesCalls` in Presence turns the channel's
        // calls away from this member.
        documents.update(path, { endpointIds: body.deviceIds.map((id) => params.webUserId + id) });
      },
    ),
    route('GET /api/v3/callwise-settings/:channelId', ({ person, params }) => {
      checkChannel(person, params.channelId);
      return {
        variables:
          documents.get(`${channelsOf(person)}/${params.channelId}`)?.channelType === 'contact_center',
      };
    }),
    route(
      'GET /api/v3/analytics/call-events/statistics/channel/today',
      { query: z.object({ channel: zId }) },
      ({ person, query }) => {
        checkChannel(person, query.channel);
        const { waitingCalls, values } = measureToday(documents, `${channelsOf(person)}/${query.channel}`);
        // `TARGETS` decides which figures are sent, each with its aim beside it: an availability
        // of 95 becomes `{ value: 95, target: 90 }`. Measured times stay in milliseconds while
        // their targets are in seconds, and a figure without data has the value null.
        const metrics = Object.entries(TARGETS).map(([name, aim]) => [
          name,
          { value: values[name as keyof typeof TARGETS], ...aim },
        ]);
        return { waitingCalls, ...Object.fromEntries(metrics) };
      },
    ),
  ];
}
