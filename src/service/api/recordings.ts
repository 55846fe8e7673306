import { createSpeechLikeWave } from '../audio/createSpeechLikeWave';
import type { Documents } from '../backEnd';
import { Refusal, type Route } from '../routes';

interface AudioPart {
  visual: { status: string; duration?: number };
}

/** Which part of an event's documentation tells about each kind of file. */
const PARTS: Record<string, string> = {
  voicemail: 'voicemail',
  in_call_feature: 'manualRecording',
  call_recorder: 'automaticRecording',
};

export function createRecordingRoutes(documents: Documents): Record<string, Route> {
  const eventPath = (accountId: string, { channelId, eventId }: Record<string, string>) =>
    `Accounts/${accountId}/channels/${channelId}/inbox-events/${eventId}`;
  const deleteEvent: Route = ({ person, params }) => documents.delete(eventPath(person.accountId, params));

  return {
    'GET /v3/channel-files/recording/:kind/:channelId/:eventId': ({ person, params, response }) => {
      const event = documents.get(eventPath(person.accountId, params));
      const documentation = event?.documentation as Record<string, AudioPart> | undefined;
      const { status, duration } = documentation?.[PARTS[params.kind!] ?? '']?.visual ?? {};
      if (status !== 'processed' || !duration) throw new Refusal(404, { message: 'No such recording' });
      response.writeHead(200, { 'content-type': 'audio/wav' }).end(createSpeechLikeWave(duration));
    },
    // The app has marked the part as deleted before it asks for this.
    'DELETE /v3/channel-files/recording/:kind/:channelId/:eventId': () => undefined,
    'PATCH /v3/channels/:channelId/voicemail/:eventId': async ({ body }) => body(),
    'DELETE /v3/channels/:channelId/voicemail/:eventId': deleteEvent,
    'DELETE /v3/channels/:channelId/events/:eventId': deleteEvent,
  };
}
