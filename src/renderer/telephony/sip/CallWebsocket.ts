/*
 * Subscribes to a private push channel named after the account and session, and tells whether it
 * can be relied on. The constructor connects the shared client, and onChange runs when the
 * subscription succeeds or is refused. The flags combined with the client's state answer the
 * questions about the connection, and destroy ends it for good.
 */
import Pusher, { type Channel } from 'pusher-js';
import {
  type ChannelAuthorisation,
  type ChannelRequest,
  createPushOptions,
} from '@/renderer/core/createPushOptions';
import { createApiClient } from '@/renderer/core/http';
import { wsLogger } from '@/renderer/core/logging';
import { getPushToWebAppKey } from '@/renderer/data';

/** The library never lets go of a client, so all calls share one. It is connected only during a call. */
let sharedClient: Pusher | undefined;

/**
 * The handlers are bound once, as the client outlives the calls. They only write to the log.
 */
function createClient(): Pusher {
  const client = new Pusher(getPushToWebAppKey(), createPushOptions(authoriseChannel));
  client.connection
    .bind('error', (error: unknown) => wsLogger.warn('Zel call websocket error', error))
    .bind('unavailable', () => wsLogger.warn('Zel call websocket unavailable'))
    .bind('disconnected', () => wsLogger.info('Zel call websocket disconnected'));
  return client;
}

/** The push channel on which the PBX reports the course of one call's transfers. */
export class CallWebsocket {
  readonly channel: Channel;
  readonly #client: Pusher;
  #wasConnected = false;
  #isRefused = false;
  #isDestroyed = false;

  constructor(accountId: string, sessionId: string, onChange: () => void) {
    // If creating the client throws, the variable stays empty and the next call tries again.
    sharedClient ??= createClient();
    this.#client = sharedClient;
    this.#client.connect();
    this.channel = this.#client
      .subscribe(`private-${accountId}-${sessionId}`)
      .bind('pusher:subscription_succeeded', () => {
        wsLogger.info('Connected to zel call websocket');
        this.#wasConnected = true;
        this.#isRefused = false;
        onChange();
      })
      .bind('pusher:subscription_error', (error: unknown) => {
        wsLogger.warn('Zel call websocket subscription error', error);
        // The library subscribes again only after a reconnect.
        this.#isRefused = true;
        onChange();
      });
  }

  /** A call goes on without its push channel. */
  static open(accountId: string, sessionId: string, onChange: () => void): CallWebsocket | undefined {
    try {
      return new CallWebsocket(accountId, sessionId, onChange);
    } catch (error) {
      wsLogger.error('Error while connecting to zel call websocket', error);
      return undefined;
    }
  }

  isConnected(): boolean {
    // A connected client isn't enough, as the channel still has to be authorised and subscribed.
    return !this.#isDestroyed && this.#client.connection.state === 'connected' && this.channel.subscribed;
  }

  isConnecting(): boolean {
    // Also true when the client is connected but the channel's subscription is pending. A refused
    // one counts as lost until it succeeds.
    return (
      !this.#isDestroyed &&
      !this.#isRefused &&
      !this.isConnected() &&
      !['disconnected', 'failed'].includes(this.#client.connection.state)
    );
  }

  wasConnectedBefore(): boolean {
    return this.#wasConnected;
  }

  destroy(): void {
    // A second run would disconnect the shared client, which a later call may be using by then.
    if (this.#isDestroyed) return;
    this.#isDestroyed = true;
    wsLogger.info('Disconnecting zel call websocket');
    // Removes all handlers first, so the steps below no longer reach onChange.
    this.channel.unbind();
    this.#client.disconnect();
    // Otherwise the shared client would subscribe to this channel again when the next call
    // connects it.
    this.#client.unsubscribe(this.channel.name);
  }
}

async function authoriseChannel({ socketId, channelName }: ChannelRequest) {
  wsLogger.debug(`Authorizing zel call websocket connection to ${channelName}`);
  try {
    const api = await createApiClient('zel-call-websocket-auth');
    const fields = new URLSearchParams({ socket_id: socketId, channel_name: channelName });
    const { data } = await api.post<ChannelAuthorisation>('/v3/zelPBX/client/pusher/auth', fields);
    return data;
  } catch (error) {
    wsLogger.warn(`Could not authorize zel call websocket connection to ${channelName}`, error);
    // The cause is only in the log; the caller gets a general message.
    throw new Error('Could not authorize zel call websocket channel');
  }
}
