/*
 * Serves and deletes the audio files of inbox events, and deletes voicemails or whole events.
 * Handlers first turn the path parameters into a document path within the person's account, which
 * then serves as the key for documents, audio files and deletion. Deleting a file touches only the
 * audio, whereas deleting a voicemail marks the event first and removes it shortly afterwards.
 */
import { z } from 'zod';
import type { AudioPart } from '../audio/AudioFiles';
import type { DeletesEvents, Person, ServiceContext } from '../backEnd';
import { Refusal } from '../http';
import { type Route, route, sendFile } from '../router';

/** Which part of an event's documentation tells about each kind of file. */
const PARTS = new Map<string, AudioPart>([
  ['voicemail', 'voicemail'],
  ['in_call_feature', 'manualRecording'],
  ['call_recorder', 'automaticRecording'],
]);

/** Long enough for an open detail view, which keeps the last state it saw, to learn that the voicemail is gone. */
const EVENT_OUTLIVES_VOICEMAIL_MS = 300;

type EventParams = { channelId: string; eventId: string };

export function createRecordingRoutes({
  documents,
  audioFiles,
  deleteEvent,
  later,
}: ServiceContext & DeletesEvents): Route[] {
  // The account comes from the person and never from the request, so events of other accounts end
  // in a 404.
  function findEvent({ accountId }: Person, { channelId, eventId }: EventParams): string {
    const path = `Accounts/${accountId}/channels/${channelId}/inbox-events/${eventId}`;
    if (!documents.get(path)) throw new Refusal(404, { message: 'No such event' });
    return path;
  }
  // Returns the arguments of `audioFiles.get` and `audioFiles.delete` in their order, ready to be
  // spread.
  function findFile(person: Person, params: EventParams & { kind: string }): [string, AudioPart] {
    const path = findEvent(person, params);
    const part = PARTS.get(params.kind);
    // An unknown kind, a file that isn't ready and a deleted one look alike to the app. The check
    // with `has` also backs the non-null assertion in the GET route, because `get` gives undefined
    // under the same conditions.
    if (!part || !audioFiles.has(path, part)) throw new Refusal(404, { message: 'No such recording' });
    return [path, part];
  }

  return [
    route('GET /api/v3/channel-files/recording/:kind/:channelId/:eventId', async ({ person, params }) =>
      sendFile('audio/mpeg', (await audioFiles.get(...findFile(person, params)))!),
    ),
    // The app marks the event's part as deleted afterwards.
    route('DELETE /api/v3/channel-files/recording/:kind/:channelId/:eventId', ({ person, params }) =>
      audioFiles.delete(...findFile(person, params)),
    ),
    route(
      'PATCH /api/v3/channels/:channelId/voicemail/:eventId',
      { body: z.object({ markAsRead: z.boolean() }) },
      ({ person, params }) => void findEvent(person, params),
    ),
    route('DELETE /api/v3/channels/:channelId/voicemail/:eventId', ({ person, params }) => {
      const path = findEvent(person, params);
      const deleted = { status: 'deleted' };
      // The dotted name leaves other parts of the documentation alone. The new value has no
      // duration and no status of its own, so `audioFiles` finds no length and stops offering the
      // voicemail at once, before the event is gone.
      documents.update(path, { 'documentation.voicemail': { visual: deleted, transcription: deleted } });
      // If the service ends within this time, the deletion runs then and isn't lost.
      later(EVENT_OUTLIVES_VOICEMAIL_MS, () => deleteEvent(path));
    }),
    route('DELETE /api/v3/channels/:channelId/events/:eventId', ({ person, params }) =>
      deleteEvent(findEvent(person, params)),
    ),
  ];
}
