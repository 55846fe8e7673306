import { z } from 'zod';
import type { Person, ServiceContext } from '../backEnd';
import { Refusal } from '../http';
import { type Route, route, zId } from '../router';

interface MemberInfo {
  webuserId: string;
  endpointIds?: string[];
}

const EXTENSION = 'extension-';

/** Today's figures of a contact centre; each with the target that the account has set. */
const STATISTICS = {
  waitingCalls: 1,
  avgWaitingTimeOfAllCallsMs: { value: 21_400, target: 30 },
  avgWaitingTimeOfAcceptedCallsMs: { value: 17_900, target: 20 },
  avgHandlingTimeMs: { value: 254_000, target: 240 },
  waitTimeMaxMs: { value: 96_000, target: 120 },
  availabilityRatePercent: { value: 91, target: 90 },
  belowThresholdRatePercent: { value: 78, target: 80, threshold: 20 },
};

export function createChannelRoutes({ documents }: ServiceContext): Route[] {
  const channelsOf = ({ accountId }: Person) => `Accounts/${accountId}/channels`;
  const checkChannel = (person: Person, channelId: string) => {
    if (!documents.get(`${channelsOf(person)}/${channelId}`)) {
      throw new Refusal(404, { message: 'No such channel' });
    }
  };

  return [
    route('GET /api/v3/acds', ({ person }) => ({
      items: documents.list(channelsOf(person)).map(({ id }) => ({
        id,
        users: documents.list(`${channelsOf(person)}/${id}/member-infos`).map(({ data }) => {
          const { webuserId, endpointIds = [] } = data as unknown as MemberInfo;
          return { id: webuserId, deviceIds: endpointIds.map((endpoint) => EXTENSION + endpoint) };
        }),
      })),
    })),
    route(
      'PUT /api/v3/acds/:channelId/users/:webUserId/devices',
      { body: z.object({ deviceIds: z.array(z.string()) }) },
      ({ person, params, body }) => {
        const path = `${channelsOf(person)}/${params.channelId}/member-infos/${params.webUserId}`;
        if (!documents.get(path)) throw new Refusal(404, { message: 'Not a member of this channel' });
        documents.update(path, { endpointIds: body.deviceIds.map((id) => id.replace(EXTENSION, '')) });
      },
    ),
    route('GET /api/v3/callwise-settings/:channelId', ({ person, params }) => {
      checkChannel(person, params.channelId);
      return { variables: documents.get(`${channelsOf(person)}/${params.channelId}`)?.type === 'acd' };
    }),
    route(
      'GET /api/v3/analytics/call-events/statistics/channel/today',
      { query: z.object({ channel: zId }) },
      ({ person, query }) => {
        checkChannel(person, query.channel);
        return STATISTICS;
      },
    ),
  ];
}
