/*
 * Hands out recordings in two steps: a route for the caller checks that the recording exists and
 * returns an address, and an open route later turns the file name in that address back into the
 * event's path. The two share a map in memory. Other routes delete a whole event or just its
 * recording.
 */
import { createHmac, randomBytes } from 'node:crypto';
import type { DeletesEvents, Person, ServiceContext } from '../backEnd';
import { Refusal } from '../http';
import { openRoute, type Route, route, sendFile } from '../router';

type EventParams = { channelId: string; sessionId: string };

/**
 * The account is the caller's own, so the `accountId` in the address of the DELETE routes has no
 * effect on the path.
 */
const eventPath = ({ accountId }: Person, { channelId, sessionId }: EventParams) =>
  `Accounts/${accountId}/channels/${channelId}/inbox-events/${sessionId}`;

/** The classic PBX's recordings. They are fetched without a login, so only the account learns their address. */
export function createRecordingRoutes({
  documents,
  audioFiles,
  deleteEvent,
  url,
}: ServiceContext & DeletesEvents): Route[] {
  // Secret and map are made anew with each call, so addresses handed out before a restart no
  // longer resolve.
  const secret = randomBytes(32);
  const eventPaths = new Map<string, string>();

  return [
    route('GET /gateway/recording/:channelId/:sessionId', ({ person, params }) => {
      const path = eventPath(person, params);
      if (!audioFiles.has(path, 'recording')) throw new Refusal(404, { message: 'No such recording' });
      // The same path gives the same name, so asking again overwrites the entry instead of adding
      // one.
      const file = `${createHmac('sha256', secret).update(path).digest('hex')}.mp3`;
      eventPaths.set(file, path);
      return { url: `${url}/content/recordings/${file}` };
    }),
    openRoute('GET /content/recordings/:file', async ({ params }) => {
      const path = eventPaths.get(params.file);
      // The name may outlive its recording, so the file is looked up again.
      const mp3 = path && (await audioFiles.get(path, 'recording'));
      if (!mp3) throw new Refusal(404, { message: 'No such recording' });
      return sendFile('audio/mpeg', mp3);
    }),
    route('DELETE /gateway/accounts/:accountId/channels/:channelId/inbox/:sessionId', ({ person, params }) =>
      deleteEvent(eventPath(person, params)),
    ),
    route(
      'DELETE /gateway/accounts/:accountId/channels/:channelId/inbox/:sessionId/recording',
      ({ person, params }) => {
        const path = eventPath(person, params);
        if (!documents.get(path)) throw new Refusal(404, { message: 'No such event' });
        audioFiles.delete(path, 'recording');
        documents.update(path, { 'documentation.recording': undefined });
      },
    ),
  ];
}
