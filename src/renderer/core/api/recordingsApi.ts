/*
 * Loads and deletes call recordings by two routes. Channel files are addressed by recording type
 * and event and come straight from the API as bytes. Recordings of a session take two steps: the
 * gateway names a URL, then the bytes are fetched from there.
 */
import { createApiClient, createGatewayClient, HttpError } from '../http';
import { audioLogger } from '../logging';
import { restPath } from '../paths';

export type RecordingType = 'voicemail' | 'manual' | 'automatic';

/**
 * Maps the app's types to path segments: `manual` for channel c1 and event e1 gives
 * `/v3/channel-files/recording/in_call_feature/c1/e1`. A new type doesn't compile until it has its
 * segment here.
 */
const SEGMENTS: Record<RecordingType, string> = {
  voicemail: 'voicemail',
  manual: 'in_call_feature',
  automatic: 'call_recorder',
};

const channelRecordingPath = (type: RecordingType, channelId: string, eventId: string) =>
  restPath`/v3/channel-files/recording/${SEGMENTS[type]}/${channelId}/${eventId}`;

export async function downloadChannelRecording(type: RecordingType, channelId: string, eventId: string) {
  const client = await createApiClient();
  const path = channelRecordingPath(type, channelId, eventId);
  const { data } = await client.get<ArrayBuffer>(path, { responseType: 'arraybuffer' });
  return data;
}

/** Deletes the file alone; the event's documentation is marked by whoever asks. */
export async function deleteChannelRecordingFile(type: RecordingType, channelId: string, eventId: string) {
  const client = await createApiClient();
  await client.delete(channelRecordingPath(type, channelId, eventId));
}

export const recordingsApi = {
  async getRecordingUrlForEvent(channelId: string, sessionId: string): Promise<string> {
    audioLogger.info('Fetching call audio for', { channelId, sessionId });
    const client = await createGatewayClient();
    const { data } = await client.get<{ url: string }>(restPath`/recording/${channelId}/${sessionId}`);
    return data.url;
  },

  async getRecordingForEvent(channelId: string, sessionId: string): Promise<ArrayBuffer> {
    const response = await fetch(await recordingsApi.getRecordingUrlForEvent(channelId, sessionId));
    // `fetch` also resolves for answers such as 404, so without this check the error page would be
    // returned as audio.
    if (!response.ok) throw new HttpError(response.status, await response.text());
    return response.arrayBuffer();
  },
};
