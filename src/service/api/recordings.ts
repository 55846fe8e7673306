import { z } from 'zod';
import { createSpeechLikeWave } from '../audio/createSpeechLikeWave';
import type { Person, ServiceContext } from '../backEnd';
import { Refusal } from '../http';
import { type Route, route, sendFile } from '../router';

interface AudioPart {
  visual: { status: string; duration?: number };
}

/** Which part of an event's documentation tells about each kind of file. */
const PARTS: Record<string, string> = {
  voicemail: 'voicemail',
  in_call_feature: 'manualRecording',
  call_recorder: 'automaticRecording',
};

export function createRecordingRoutes({ documents }: ServiceContext): Route[] {
  const eventPath = ({ accountId }: Person, { channelId, eventId }: Record<string, string>) =>
    `Accounts/${accountId}/channels/${channelId}/inbox-events/${eventId}`;
  const deleteEvent = ({ person, params }: { person: Person; params: Record<string, string> }) =>
    documents.delete(eventPath(person, params));

  return [
    route('GET /api/v3/channel-files/recording/:kind/:channelId/:eventId', ({ person, params }) => {
      const event = documents.get(eventPath(person, params));
      const documentation = event?.documentation as Record<string, AudioPart> | undefined;
      const { status, duration } = documentation?.[PARTS[params.kind] ?? '']?.visual ?? {};
      if (status !== 'processed' || !duration) throw new Refusal(404, { message: 'No such recording' });
      return sendFile('audio/wav', createSpeechLikeWave(duration));
    }),
    // The app has marked the part as deleted before it asks for this.
    route('DELETE /api/v3/channel-files/recording/:kind/:channelId/:eventId', () => undefined),
    route(
      'PATCH /api/v3/channels/:channelId/voicemail/:eventId',
      { body: z.looseObject({}) },
      ({ body }) => body,
    ),
    route('DELETE /api/v3/channels/:channelId/voicemail/:eventId', deleteEvent),
    route('DELETE /api/v3/channels/:channelId/events/:eventId', deleteEvent),
  ];
}
