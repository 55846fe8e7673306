import type { Options } from 'pusher-js';
import { getBuildSettings } from '@/renderer/data';

const CLUSTER = 'eu';
/** The library's own limits take two and a half minutes to notice that a connection is dead. */
const SILENCE_LIMIT_MS = 15_000;
const ANSWER_LIMIT_MS = 5000;

export type ChannelRequest = { socketId: string; channelName: string };
export type ChannelAuthorisation = { auth: string; shared_secret?: string };

/** How a push client reaches the realtime service, which is the public one unless the build names a host. */
export function createPushOptions(
  authorise: (request: ChannelRequest) => Promise<ChannelAuthorisation>,
): Options {
  const host = getBuildSettings().VITE_PUSHER_HOST;
  return {
    cluster: CLUSTER,
    forceTLS: true,
    enableStats: false,
    activityTimeout: SILENCE_LIMIT_MS,
    pongTimeout: ANSWER_LIMIT_MS,
    ...(host && createHostOptions(new URL(host))),
    channelAuthorization: {
      customHandler: (request, callback) => {
        authorise(request).then(
          (authorisation) => callback(null, authorisation),
          (error: Error) => callback(error, null),
        );
      },
    },
  };
}

function createHostOptions({ protocol, hostname, port }: URL): Partial<Options> {
  const isSecure = protocol === 'https:';
  return {
    wsHost: hostname,
    wsPort: Number(port) || 80,
    wssPort: Number(port) || 443,
    forceTLS: isSecure,
    enabledTransports: [isSecure ? 'wss' : 'ws'],
  };
}
