import { createHmac, randomBytes } from 'node:crypto';
import { createSpeechLikeWave } from '../audio/createSpeechLikeWave';
import type { ServiceContext } from '../backEnd';
import { Refusal } from '../http';
import { openRoute, type Route, route, sendFile } from '../router';

const RECORDING_SECONDS = 48;

/** The classic PBX's recordings. They are fetched without a login, so only the account learns their address. */
export function createRecordingRoutes({ documents, url }: ServiceContext): Route[] {
  const secret = randomBytes(32);
  const eventPaths = new Map<string, string>();
  const checkEvent = (path: string | undefined) => {
    if (!path || !documents.get(path)) throw new Refusal(404, { message: 'No such recording' });
  };

  return [
    route('GET /gateway/recording/:channelId/:sessionId', ({ person, params }) => {
      const path = `Accounts/${person.accountId}/channels/${params.channelId}/inbox-events/${params.sessionId}`;
      checkEvent(path);
      const file = `${createHmac('sha256', secret).update(path).digest('hex')}.wav`;
      eventPaths.set(file, path);
      return { url: `${url}/content/recordings/${file}` };
    }),
    openRoute('GET /content/recordings/:file', ({ params }) => {
      checkEvent(eventPaths.get(params.file));
      return sendFile('audio/wav', createSpeechLikeWave(RECORDING_SECONDS));
    }),
  ];
}
