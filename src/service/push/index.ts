/*
 * Holds the open WebSockets and passes events to those that subscribed to a channel. A client
 * comes in through `upgrade` and is told its socket id; `authorise` signs that id with a private
 * channel's name, and the client sends the signature along when it subscribes. `trigger` then
 * reaches it. The methods share the map of sockets and one secret, and `people` reports who
 * joined, listens and left.
 */
import { createHmac, randomBytes, randomInt } from 'node:crypto';
import { EventEmitter } from 'node:events';
import nacl from 'tweetnacl';
import { type WebSocket, WebSocketServer } from 'ws';
import { z } from 'zod';
import type { BackEnd, Person, Push } from '../backEnd';
import { parseJson } from '../router';

const zClientMessage = z.object({
  event: z.string(),
  data: z.object({ channel: z.string().optional(), auth: z.string().optional() }).optional(),
});

interface Socket {
  id: string;
  webSocket: WebSocket;
  appKey: string;
  person?: Person;
  channels: Set<string>;
}

export interface PushBackEnd extends BackEnd, Push {
  /** Cuts every connection; the clients come back by themselves. */
  dropConnections(): void;
}

/**
 * The client is only told this number; the server keeps no timer for it and just answers pings.
 */
const ACTIVITY_TIMEOUT_SECONDS = 120;
const MAX_MESSAGE_BYTES = 10_000;
const CLOSE_TIMEOUT_MS = 1000;
const isPrivate = (channel: string) => channel.startsWith('private-');
const isEncrypted = (channel: string) => channel.startsWith('private-encrypted-');

/** Realtime events in the Pusher protocol at `/app/<key>`. */
export function createPush(): PushBackEnd {
  // New for each `createPush`, so signatures and channel keys from before a restart no longer fit
  // and clients have to be authorised again.
  const secret = randomBytes(32);
  const server = new WebSocketServer({ noServer: true, maxPayload: MAX_MESSAGE_BYTES });
  const sockets = new Map<string, Socket>();
  const people: Push['people'] = new EventEmitter();

  // Covers the socket's id as well as the channel, so a signature is of no use on another
  // connection or for another channel.
  const sign = ({ appKey, id }: Socket, channel: string) =>
    `${appKey}:${createHmac('sha256', secret).update(`${id}:${channel}`).digest('hex')}`;
  // Derived from the channel's name, so nothing is stored and all subscribers of a channel get the
  // same key. SHA-256 gives the 32 bytes that `secretbox` needs.
  const keyOf = (channel: string) => createHmac('sha256', secret).update(channel).digest();
  // `data` is JSON within JSON, as the protocol wants it, so the client parses it twice.
  const send = ({ webSocket }: Socket, event: string, data: unknown, channel?: string) =>
    webSocket.send(JSON.stringify({ event, channel, data: JSON.stringify(data) }));

  function encrypt(channel: string, data: unknown) {
    // The key of a channel stays the same, so each message needs a nonce of its own; a repeated
    // one would break the encryption.
    const nonce = nacl.randomBytes(nacl.secretbox.nonceLength);
    const text = new TextEncoder().encode(JSON.stringify(data));
    const ciphertext = nacl.secretbox(text, nonce, new Uint8Array(keyOf(channel)));
    return {
      nonce: Buffer.from(nonce).toString('base64'),
      ciphertext: Buffer.from(ciphertext).toString('base64'),
    };
  }

  function receive(socket: Socket, { event, data }: z.output<typeof zClientMessage>) {
    const channel = data?.channel ?? '';
    if (event === 'pusher:ping') send(socket, 'pusher:pong', {});
    if (event === 'pusher:unsubscribe') socket.channels.delete(channel);
    if (event !== 'pusher:subscribe') return;
    // Encrypted channels begin with "private-" too, so this covers both kinds. Public channels
    // need no signature. After a refusal the socket stays open and can try again.
    if (isPrivate(channel) && data?.auth !== sign(socket, channel)) {
      const error = { type: 'AuthError', error: 'Invalid signature', status: 401 };
      send(socket, 'pusher:subscription_error', error, channel);
      return;
    }
    socket.channels.add(channel);
    send(socket, 'pusher_internal:subscription_succeeded', {}, channel);
    // A socket has no person until `authorise` has named one, so subscriptions before that are not
    // announced.
    if (socket.person) people.emit('listens', socket.person, channel);
  }

  function connect(webSocket: WebSocket, appKey: string) {
    const id = `${randomInt(1e6)}.${randomInt(1e9)}`;
    const socket: Socket = { id, webSocket, appKey, channels: new Set() };
    sockets.set(id, socket);
    // Runs after `terminate` too, so sockets leave the map here and nowhere else.
    webSocket.on('close', () => {
      sockets.delete(id);
      if (socket.person) people.emit('left', socket.person);
    });
    // An "error" event without a listener would be thrown and could end the process, for instance
    // after a message over the size limit.
    webSocket.on('error', () => webSocket.terminate());
    webSocket.on('message', (text) => {
      try {
        receive(socket, parseJson(zClientMessage, String(text)));
      } catch {
        send(socket, 'pusher:error', { code: null, message: 'Not a message of this protocol' });
      }
    });
    const activity = { socket_id: id, activity_timeout: ACTIVITY_TIMEOUT_SECONDS };
    send(socket, 'pusher:connection_established', activity);
  }

  return {
    upgrade(request, stream, head, url) {
      // False lets the caller offer the socket to another back end; after true, the stream belongs
      // to this server.
      const [, appKey] = /^\/app\/([\w-]+)$/.exec(url.pathname) ?? [];
      if (!appKey) return false;
      server.handleUpgrade(request, stream, head, (webSocket) => connect(webSocket, appKey));
      return true;
    },
    authorise(socketId, channel, person) {
      const socket = sockets.get(socketId);
      if (!socket) return undefined;
      // Only the first authorisation of a socket counts as joining, not each further channel.
      // Somebody with two open sockets joins twice.
      const isNew = !socket.person;
      socket.person = person;
      if (isNew) people.emit('joined', person);
      const auth = sign(socket, channel);
      return isEncrypted(channel) ? { auth, shared_secret: keyOf(channel).toString('base64') } : { auth };
    },
    trigger(channel, event, data) {
      const listeners = [...sockets.values()].filter(({ channels }) => channels.has(channel));
      for (const socket of listeners) {
        send(socket, event, isEncrypted(channel) ? encrypt(channel, data) : data, channel);
      }
      return listeners.length;
    },
    members: () => [...sockets.values()].map(({ person, channels }) => ({ person, channels: [...channels] })),
    people,
    dropConnections() {
      for (const { webSocket } of sockets.values()) webSocket.terminate();
    },
    close() {
      // Comes first, so the sockets closed below no longer report anybody as having left.
      people.removeAllListeners();
      for (const { webSocket } of sockets.values()) {
        webSocket.close(1001);
        // A browser that sleeps doesn't answer, and would keep the service from ending.
        setTimeout(() => webSocket.terminate(), CLOSE_TIMEOUT_MS);
      }
      server.close();
    },
  };
}
