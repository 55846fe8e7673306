import type { EventEmitter } from 'node:events';
import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Duplex } from 'node:stream';
import type { Blocklist } from './accounts/Blocklist';
import type { Presence } from './accounts/Presence';
import type { AudioFiles } from './audio/AudioFiles';
import type { Route } from './router';
import type { Keep } from './state';

/** One part of the local service. */
export interface BackEnd {
  routes?: Route[];
  /** For what isn't REST: true when it has answered, or will. Each is asked in turn until one takes the request. */
  handle?(request: IncomingMessage, response: ServerResponse, url: URL): boolean | Promise<boolean>;
  /** The same for a WebSocket: true when it has taken the socket over. */
  upgrade?(request: IncomingMessage, socket: Duplex, head: Buffer, url: URL): boolean;
  /** Ends timers, sockets and peers. */
  close?(): void | Promise<void>;
}

export interface Person {
  uid: string;
  email: string;
  webUserId: string;
  accountId: string;
}

interface PushMember {
  person: Person | undefined;
  channels: string[];
}

interface ChannelAuthorisation {
  auth: string;
  shared_secret?: string;
}

export interface Push {
  /** Lets a socket listen to a private channel; whoever calls this has checked the person's right to it. */
  authorise(socketId: string, channel: string, person: Person): ChannelAuthorisation | undefined;
  /** Sends an event to everybody in the channel and says how many that were. */
  trigger(channel: string, event: string, data: unknown): number;
  /** Who is connected at the moment, with the channels they listen to. */
  members(): PushMember[];
  /** Tells of each connection of a person: once it is known to be theirs, listens to a channel, and ends. */
  people: EventEmitter<{ joined: [Person]; listens: [Person, channel: string]; left: [Person] }>;
}

type Plain = Record<string, unknown>;

/** The document database from the inside; dates are `Date`, the app receives them as timestamps. */
export interface Documents {
  get(path: string): Plain | undefined;
  /** Every document right below a collection's path. */
  list(collection: string): { id: string; data: Plain }[];
  set(path: string, data: Plain): void;
  /** Changes single fields; `a.b` names a field inside a map. Creates the document when it is missing. */
  update(path: string, fields: Plain): void;
  delete(path: string): void;
}

export interface DeletesEvents {
  /** Deletes an inbox event with all that belongs to it: recordings, note, task. */
  deleteEvent(eventPath: string): void;
}

/** What the service hands to each back end when it starts. */
export interface ServiceContext {
  /** Address of the page, such as `http://localhost:4300`. */
  url: string;
  port: number;
  push: Push;
  documents: Documents;
  audioFiles: AudioFiles;
  people: readonly Person[];
  presence: Presence;
  blocklist: Blocklist;
  keep: Keep;
  /** Does something after a while, or when the service ends before that. */
  later(delayMs: number, work: () => void): void;
  log(message: string): void;
}
