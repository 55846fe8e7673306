/*
 * Keeps at most one push client for the signed-in user and hands its call events and status to the
 * owner's callbacks. Each way to connect, whether at the start, after an error, when the network
 * returns or after sleep, runs through connect(), which drops the old client before it makes a new
 * one. The library is imported on first use, and connect() then runs a second time. The owner has
 * to call destroy(), or the window and power listeners stay.
 */
import type Pusher from 'pusher-js';
import { getCurrentUid } from '@/renderer/core/auth';
import {
  type ChannelAuthorisation,
  type ChannelRequest,
  createPushOptions,
} from '@/renderer/core/createPushOptions';
import { createGatewayClient } from '@/renderer/core/http';
import { wsLogger } from '@/renderer/core/logging';
import { PushReconnector } from '@/renderer/core/PushReconnector';
import { PlatformBridge } from '@/renderer/core/platform';
import { getPusherAppKey } from '@/renderer/data';
import { type CallEventName, type CallEventPayload, callEventNames } from './callEvents';

export type WebsocketStatus = 'ONLINE' | 'RECONNECTING' | 'OFFLINE';

interface CallEventSocketOptions {
  onEvent(name: CallEventName, payload: CallEventPayload): void;
  onStatus(status: WebsocketStatus): void;
}

const RESUBSCRIBE_DELAY_MS = 5000;

/** Loaded with the first connection: accounts on the zel PBX have no use for it. */
let PusherWithEncryption: typeof Pusher | undefined;

/** The push channel on which the call service tells a user's apps what happens to their calls. */
export class CallEventSocket {
  readonly #options: CallEventSocketOptions;
  #client: Pusher | undefined;
  /**
   * Gets the errors of the connection and calls connect() when it decides on a new attempt;
   * onSubscribed() tells it that the last one succeeded.
   */
  readonly #reconnector = new PushReconnector(() => this.connect(), {
    unknown: 'Pusher error',
    known: 'Pusher error',
  });
  #isSuspended = false;
  /**
   * True while the library loads and a connection is still wanted. #drop clears it, so
   * disconnect() or destroy() during the load keeps the client from being made afterwards.
   */
  #isAwaitingClient = false;
  readonly #stopFollowing: (() => void)[];

  constructor(options: CallEventSocketOptions) {
    this.#options = options;
    // The connection of the network before would look alive for some seconds more, in which no call rings.
    const reconnect = () => {
      // A sleeping computer stays disconnected even if the network comes back; resuming connects
      // by itself.
      if (!this.#isSuspended) this.forceReconnect();
    };
    window.addEventListener('online', reconnect);
    this.#stopFollowing = [
      PlatformBridge.onPowerMonitorSuspend(() => this.#setSuspended(true)),
      PlatformBridge.onPowerMonitorResume(() => this.#setSuspended(false)),
      () => window.removeEventListener('online', reconnect),
    ];
    // Reports RECONNECTING before the constructor has returned, so onStatus must not rely on the
    // finished socket.
    this.connect();
  }

  connect(): void {
    if (this.#client) wsLogger.info('Pusher already exists, disconnecting...');
    this.#drop();
    this.#options.onStatus('RECONNECTING');
    if (!PusherWithEncryption) {
      // If connect() runs twice during the load, both loads end here, but the first to finish
      // connects and thereby clears the flag, so the second does nothing and one client results.
      void this.#loadAndConnect();
      return;
    }
    try {
      const client = new PusherWithEncryption(getPusherAppKey(), createPushOptions(authoriseChannel));
      // Stored before it is bound and subscribed, so that the next #drop finds and closes it even
      // if one of those steps throws.
      this.#client = client;
      this.#follow(client);
      wsLogger.info('Start connecting socket');
      const channelName = `private-encrypted-${getCurrentUid()}`;
      const channel = client.subscribe(channelName);
      channel.bind('pusher:subscription_succeeded', () => {
        wsLogger.info('✅ Connected to Pusher');
        this.#reconnector.onSubscribed();
        this.#options.onStatus('ONLINE');
      });
      // The retry timer isn't cleared when the client is dropped. Comparing with the current
      // client is what keeps a replaced one from subscribing again after the 5000 ms.
      channel.bind('pusher:subscription_error', (error: unknown) => {
        wsLogger.error('Pusher subscription error', error);
        this.#options.onStatus('OFFLINE');
        // The library asks again only on a new connection; until then no call would ring.
        setTimeout(() => this.#client === client && client.subscribe(channelName), RESUBSCRIBE_DELAY_MS);
      });
      for (const name of callEventNames) {
        channel.bind(name, (payload: CallEventPayload) => {
          wsLogger.info(`Received event ${name}`, payload);
          this.#options.onEvent(name, payload);
        });
      }
    } catch (error) {
      this.#options.onStatus('OFFLINE');
      wsLogger.error('Error while connecting to websocket', error);
    }
  }

  disconnect(): void {
    // Without a client or a pending load there is nothing to end, and OFFLINE isn't reported
    // again.
    if (!this.#client && !this.#isAwaitingClient) return;
    wsLogger.info('Disconnecting socket');
    this.#drop();
    this.#options.onStatus('OFFLINE');
  }

  forceReconnect(): void {
    wsLogger.info('🥊 forcing reconnect ...');
    this.connect();
  }

  /**
   * Unlike disconnect(), it reports no status.
   */
  destroy(): void {
    this.#drop();
    for (const stop of this.#stopFollowing) stop();
  }

  async #loadAndConnect(): Promise<void> {
    this.#isAwaitingClient = true;
    try {
      PusherWithEncryption = (await import('pusher-js/with-encryption')).default;
      if (this.#isAwaitingClient) this.connect();
    } catch (error) {
      wsLogger.error('Could not load the push client', error);
      // The flag is still set here, which lets disconnect() pass its own check and report OFFLINE
      // although no client exists.
      if (this.#isAwaitingClient) this.disconnect();
    }
  }

  /** Nothing that a replaced client still reports may count. */
  #drop(): void {
    // The handlers go before the client disconnects. Otherwise its own disconnected event would
    // report OFFLINE over the status of its successor.
    const client = this.#client;
    this.#client = undefined;
    this.#isAwaitingClient = false;
    client?.connection.unbind();
    client?.unbind_all();
    for (const channel of client?.allChannels() ?? []) channel.unbind();
    client?.disconnect();
  }

  #follow({ connection }: Pusher): void {
    connection.bind('error', (error: unknown) => this.#reconnector.onError(error));
    connection.bind('connecting', () => {
      wsLogger.info('🔄 Connecting to Pusher');
      this.#options.onStatus('RECONNECTING');
    });
    connection.bind('disconnected', (notice: unknown) => {
      wsLogger.warn('⛔️ Pusher disconnected', notice);
      this.#options.onStatus('OFFLINE');
    });
    connection.bind('unavailable', () => {
      wsLogger.warn('Pusher unavailable');
      this.#options.onStatus('OFFLINE');
    });
  }

  #setSuspended(isSuspended: boolean): void {
    wsLogger.info(`🔌 received an event to ${isSuspended ? 'suspend' : 'resume'} the power monitor`);
    // The same notice may come twice; a second resume would otherwise replace a working
    // connection.
    if (this.#isSuspended === isSuspended) return;
    this.#isSuspended = isSuspended;
    if (isSuspended) this.disconnect();
    else this.connect();
  }
}

async function authoriseChannel({ socketId }: ChannelRequest) {
  wsLogger.info('Authorizing websocket connection...');
  try {
    const gateway = await createGatewayClient();
    const fields = new URLSearchParams({ socket_id: socketId });
    const { data } = await gateway.post<ChannelAuthorisation>('/websocket/auth', fields);
    wsLogger.info('Websocket connection authorized.');
    return data;
  } catch (error) {
    wsLogger.error('Could not authorize websocket connection.', error);
    // The cause is only in the log; the caller gets this fixed message.
    throw new Error('Could not authorize channel');
  }
}
