import { createApiClient } from '../http';
import { restPath } from '../paths';

/** A channel as the telephony API knows it, with the devices on which it rings for each member. */
type Acd = { id: string; users: { id: string; deviceIds: string[] }[] };

/** A SIP user name is the account's id, a letter for the kind of device, and a number: 1234567e3. */
export function splitExtensionUsername(username: string, letter: string) {
  const [masterSipId, number, ...rest] = username.split(letter);
  if (!number || rest.length > 0) return undefined;
  return { masterSipId: masterSipId || null, extensionId: letter + number };
}

/** Lets the channel ring in the app, beside the member's other devices. */
export async function setAppExtensionInChannel(
  appExtensionUsername: string,
  channelId: string,
  webuserId: string,
): Promise<void> {
  const extensionId = splitExtensionUsername(appExtensionUsername, 'e')?.extensionId;
  if (!extensionId) throw new Error('App Extension not found');
  const client = await createApiClient();
  const { data } = await client.get<{ items: Acd[] }>('/v3/acds');
  const acd = data.items.find(({ id }) => id === channelId);
  if (!acd) throw new Error('Channel not found');
  const agent = acd.users.find(({ id }) => id === webuserId);
  if (!agent) throw new Error('Agent not found');
  if (agent.deviceIds.includes(extensionId)) return;
  await client.put(restPath`/v3/acds/${channelId}/users/${webuserId}/devices`, {
    deviceIds: [...agent.deviceIds, extensionId],
  });
}

/** Whether the channel's calls are transcribed and analysed. */
export async function hasCallwiseVariables(channelId: string): Promise<boolean> {
  const client = await createApiClient();
  const { data } = await client.get<{ variables?: unknown }>(restPath`/v3/callwise-settings/${channelId}`);
  return data.variables === true;
}

/** Durations have their value in milliseconds and their target in seconds. */
export type AnalyticsMetricValue = { value: number | null; target: number | null; threshold?: number | null };

export const ANALYTICS_METRICS = [
  'avgWaitingTimeOfAllCallsMs',
  'avgHandlingTimeMs',
  'waitTimeMaxMs',
  'avgWaitingTimeOfAcceptedCallsMs',
  'availabilityRatePercent',
  'belowThresholdRatePercent',
] as const;

export type ChannelAnalyticsToday = { waitingCalls: number | null } & Partial<
  Record<(typeof ANALYTICS_METRICS)[number], AnalyticsMetricValue>
>;

export async function fetchChannelAnalyticsToday(
  channelId: string,
  signal?: AbortSignal,
): Promise<ChannelAnalyticsToday> {
  const client = await createApiClient();
  const path = `/v3/analytics/call-events/statistics/channel/today?channel=${encodeURIComponent(channelId)}`;
  return (await client.get<ChannelAnalyticsToday>(path, { signal })).data;
}

export async function setDeviceCallerId(username: string, value: string): Promise<void> {
  const client = await createApiClient();
  await client.put(restPath`/v2/devices/${username}/callerid`, { value });
}

export async function getDeviceCallerId(username: string): Promise<string> {
  const client = await createApiClient();
  return (await client.get<{ value: string }>(restPath`/v2/devices/${username}/callerid`)).data.value;
}
