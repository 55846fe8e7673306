/*
 * Holds one Pusher connection for the live figures of many channels and passes its events on to
 * its own listeners. Subscribing sets the wanted channels, opens the connection when first needed
 * and binds the handlers; incoming data are checked against a schema before they are emitted.
 * Errors go to the reconnector, and the power monitor closes the connection for sleep and reopens
 * it on waking. The set of wanted channels is the shared state that reconnects and retries
 * consult.
 */
import EventEmitter from 'eventemitter3';
import pLimit from 'p-limit';
import Pusher from 'pusher-js';
import type { z } from 'zod';
import {
  type ChannelAuthorisation,
  type ChannelRequest,
  createPushOptions,
} from '@/renderer/core/createPushOptions';
import { createApiClient } from '@/renderer/core/http';
import { wsLogger } from '@/renderer/core/logging';
import { PushReconnector } from '@/renderer/core/PushReconnector';
import { PlatformBridge } from '@/renderer/core/platform';
import {
  type CallEventsAnalyticsToday,
  CallEventsAnalyticsTodaySchema,
  getPushToWebAppKey,
  PusherEvent,
  type WaitingCalls,
  WaitingCallsSchema,
} from '@/renderer/data';

const AUTH_LIMIT_MS = 10_000;
const RESUBSCRIBE_DELAY_MS = 15_000;

type Events = {
  onCallEventsAnalyticsToday: (event: CallEventsAnalyticsToday) => void;
  onWaitingCalls: (event: WaitingCalls) => void;
  /** The channel is heard again after a gap, in which events were lost. */
  onResubscribed: (channelId: string) => void;
};

const createConnection = () => new Pusher(getPushToWebAppKey(), createPushOptions(authoriseChannel));

/** The one realtime connection on which the figures of all the user's channels arrive. */
export class ChannelLiveStatsClient extends EventEmitter<Events> {
  /**
   * Kept for later, since the connection is made with the first wanted channel and not with the
   * client.
   */
  readonly #createConnection: () => Pusher;
  readonly #stopFollowingPower: (() => void)[];
  /**
   * The channels wanted now, whether or not their subscription has succeeded. It prevents handlers
   * from being bound twice and tells a late retry whether it still matters.
   */
  readonly #channelIds = new Set<string>();
  /** Kept through all reconnects: the library never lets go of a client, and subscribes its channels again itself. */
  #pusher: Pusher | undefined;
  readonly #reconnector = new PushReconnector(() => this.forceReconnect(), {
    unknown: 'channel pusher client error',
    known: 'parlonaPusher error',
  });

  /**
   * Both parameters have defaults for the app; others can be passed to run the client without a
   * network or a desktop shell.
   */
  constructor(connect = createConnection, power: PowerMonitor = PlatformBridge) {
    super();
    this.#createConnection = connect;
    this.#stopFollowingPower = [
      power.onPowerMonitorSuspend(() => {
        wsLogger.info('🔌 received an event to suspend the power monitor');
        this.disconnect();
      }),
      power.onPowerMonitorResume(() => {
        wsLogger.info('🔌 received an event to resume the power monitor');
        this.forceReconnect();
      }),
    ];
  }

  /** Listens to exactly these channels. Those that stay are not interrupted. */
  subscribe(channelIds: readonly string[]): void {
    // Removing entries from a set while looping over it is allowed in JavaScript and skips none of
    // the others.
    for (const id of this.#channelIds) {
      if (channelIds.includes(id)) continue;
      this.#channelIds.delete(id);
      // The handlers go first, so that nothing which still arrives for this channel is passed on.
      this.#pusher?.channel(`private-${id}`)?.unbind_all();
      this.#pusher?.unsubscribe(`private-${id}`);
    }
    // With no channels left the connection is closed but kept, and a later call opens the same one
    // again.
    if (channelIds.length === 0) {
      this.disconnect();
      return;
    }
    try {
      this.#pusher ??= this.#openConnection();
      this.#pusher.connect();
      // Going from a and b to c and a binds handlers for c alone. Binding them again for a would
      // emit each of its events twice.
      for (const id of channelIds) if (!this.#channelIds.has(id)) this.#listenTo(this.#pusher, id);
    } catch (error) {
      wsLogger.error('Error while connecting to channel pusher client', error);
    }
  }

  forceReconnect(): void {
    this.disconnect();
    // Without wanted channels this comes down to a plain disconnect, so waking the computer opens
    // no idle connection.
    if (this.#channelIds.size > 0) this.#pusher?.connect();
  }

  disconnect(): void {
    if (!this.#pusher) return;
    wsLogger.info('Disconnecting channel pusher client');
    this.#pusher.disconnect();
  }

  destroy(): void {
    // Empties the wanted channels first, which closes the connection and turns pending retries
    // into nothing. Dropping the power callbacks keeps a later wake from reaching the client.
    this.subscribe([]);
    this.removeAllListeners();
    for (const stop of this.#stopFollowingPower) stop();
  }

  #openConnection(): Pusher {
    // Runs once for each client, so these handlers are bound once and serve every reconnect.
    const pusher = this.#createConnection();
    pusher.connection
      .bind('error', (event: unknown) => this.#reconnector.onError(event))
      .bind('connecting', () => wsLogger.info('🔄 Connecting to channel pusher client'))
      .bind('disconnected', () => wsLogger.info('⛔️ channel pusher client disconnected'))
      .bind('unavailable', () => wsLogger.error('channel pusher client unavailable'));
    return pusher;
  }

  #listenTo(pusher: Pusher, channelId: string): void {
    const name = `private-${channelId}`;
    // Belongs to this one channel and lives as long as its handlers, across reconnects. A first
    // success is silent. After an earlier success or failure the next success reports a gap,
    // because events may have been missed.
    let isFirstAttempt = true;
    this.#channelIds.add(channelId);
    pusher
      .subscribe(name)
      .bind('pusher:subscription_succeeded', () => {
        wsLogger.info(`✅ Connected to channel pusher client for channel ${channelId}`);
        // Tells the reconnector that the connection works, so its count of failures in a row
        // starts anew.
        this.#reconnector.onSubscribed();
        if (!isFirstAttempt) this.emit('onResubscribed', channelId);
        isFirstAttempt = false;
      })
      .bind('pusher:subscription_error', (error: unknown) => {
        wsLogger.error(`Could not subscribe to channel ${channelId}`, error);
        isFirstAttempt = false;
        // The library asks again only on a new connection, and this one may last all day.
        setTimeout(() => this.#channelIds.has(channelId) && pusher.subscribe(name), RESUBSCRIBE_DELAY_MS);
      })
      .bind(PusherEvent.CALL_EVENTS_ANALYTICS_TODAY, (data: unknown) => {
        const event = parseEvent(CallEventsAnalyticsTodaySchema, data);
        if (event) this.emit('onCallEventsAnalyticsToday', event);
      })
      .bind(PusherEvent.WAITING_CALLS, (data: unknown) => {
        const event = parseEvent(WaitingCallsSchema, data);
        if (event) this.emit('onWaitingCalls', event);
      });
  }
}

type PowerMonitor = Pick<typeof PlatformBridge, 'onPowerMonitorSuspend' | 'onPowerMonitorResume'>;

/** The library decodes the data once; a service that encodes them twice leaves a text. */
function parseEvent<Event>(schema: z.ZodType<Event>, data: unknown): Event | undefined {
  wsLogger.debug('Received event', data);
  // The text '{"waitingCalls":2}' is parsed once more, while an object goes straight to the
  // schema. Both broken JSON and a wrong shape end in undefined, so the caller emits nothing and
  // the connection goes on.
  try {
    return schema.parse(typeof data === 'string' ? JSON.parse(data) : data);
  } catch (error) {
    wsLogger.warn('Error parsing event', { data, error });
    return undefined;
  }
}

/** Browsers open six connections to a host; a user's many channels must leave some for calls. */
const inTurn = pLimit(3);

/**
 * Each authorisation holds one of the three places until it has ended, whether it succeeds or
 * fails.
 */
const authoriseChannel = ({ socketId, channelName }: ChannelRequest) =>
  inTurn(async () => {
    try {
      const api = await createApiClient('channel-pusher-auth');
      const fields = new URLSearchParams({ socket_id: socketId, channel_name: channelName });
      // Created only when the turn has come, so the wait for a place does not use up the ten
      // seconds. Without a limit, three hanging requests would block all further ones.
      const signal = AbortSignal.timeout(AUTH_LIMIT_MS);
      const { data } = await api.post<ChannelAuthorisation>('/pusher/auth', fields, { signal });
      return data;
    } catch (error) {
      wsLogger.error(`Could not authorize channel pusher client connection to ${channelName}`, error);
      // Must reject rather than return nothing, as the caller expects an authorisation. The cause
      // itself is only in the log.
      throw new Error('Could not authorize channel');
    }
  });
