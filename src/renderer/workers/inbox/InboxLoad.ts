import { keepListening, wait, within } from '@/renderer/core/waiting';
import type { InboxEvent } from '@/renderer/data';
import type { ContactLookup } from './ContactLookup';
import { buildGroupedInboxItems, groupInboxEvents, numberEvents } from './groupInboxEvents';
import type { InboxLoadRequest, InboxWorkerAnswer } from './inboxWorkerMessages';

type InboxEventsListener = {
  /** Reading a long list takes a moment. */
  onReceived: () => void;
  /** Newest first; an event that hasn't changed is the same object as before. */
  onEvents: (events: InboxEvent[]) => void;
  onError: (error: unknown) => void;
};

/** Returns the stop function. */
export type SubscribeToInboxEvents = (request: InboxLoadRequest, listener: InboxEventsListener) => () => void;

export type InboxEdges = {
  subscribe: SubscribeToInboxEvents;
  contacts: ContactLookup;
  post: (answer: InboxWorkerAnswer) => void;
};

const EVENTS_PER_MESSAGE = 100;
/** A missed call mustn't wait for a slow CRM: after this time new numbers stand for themselves until it answers. */
const LOOKUP_PATIENCE_MS = 2000;
const LOOKUP_RETRY_MS = 10_000;

/** Follows one channel under one filter and posts its rows, until it is stopped. */
export class InboxLoad {
  readonly #loadId: number;
  readonly #request: InboxLoadRequest;
  readonly #edges: InboxEdges;
  #events: InboxEvent[] | undefined;
  /** The events that the page has. */
  #posted = new Set<InboxEvent>();
  /** Only the latest grouping may post: one that waited for a lookup would bring back an older state. */
  #latestRun = 0;
  /** When the oldest change came that the page hasn't been told. */
  #waitingSinceMs: number | undefined;
  #stopListening = () => {};

  constructor(loadId: number, request: InboxLoadRequest, edges: InboxEdges) {
    this.#loadId = loadId;
    this.#request = request;
    this.#edges = edges;
    this.listen();
  }

  listen(): void {
    this.#stopListening();
    this.#stopListening = keepListening((succeed, fail) =>
      this.#edges.subscribe(this.#request, {
        onReceived: () => this.#edges.post({ type: 'RECEIVED', loadId: this.#loadId }),
        onEvents: (events) => {
          succeed();
          this.#receive(events);
        },
        onError: (error) => {
          console.error('Could not subscribe to InboxEvents in Firestore', error);
          fail();
        },
      }),
    );
  }

  stop(): void {
    this.#latestRun++;
    this.#stopListening();
  }

  regroup(): void {
    if (!this.#events) return;
    this.#postGroupedInboxEvents(this.#events).catch((error) => console.error('Error in InboxWorker', error));
  }

  #receive(events: InboxEvent[]): void {
    this.#events = events;
    this.regroup();
  }

  #postNewEvents(events: InboxEvent[]): void {
    const news = events.filter((event) => !this.#posted.has(event));
    this.#posted = new Set(events);
    for (let start = 0; start < news.length; start += EVENTS_PER_MESSAGE) {
      this.#edges.post({
        type: 'EVENTS',
        loadId: this.#loadId,
        events: news.slice(start, start + EVENTS_PER_MESSAGE),
      });
    }
  }

  async #postGroupedInboxEvents(events: InboxEvent[]): Promise<void> {
    const run = ++this.#latestRun;
    const { contacts, post } = this.#edges;
    const region = this.#request.phoneNumberRegion;
    this.#waitingSinceMs ??= Date.now();
    const patienceMs = Math.max(0, this.#waitingSinceMs + LOOKUP_PATIENCE_MS - Date.now());
    const numbered = numberEvents(events, region);
    const numbers = numbered.map(({ phoneNumber }) => phoneNumber);
    const postRows = () => {
      if (run !== this.#latestRun) return;
      const rows = buildGroupedInboxItems(
        groupInboxEvents(numbered, contacts.getKnown(numbers)),
        this.#request,
      );
      this.#waitingSinceMs = undefined;
      post({ type: 'ROWS', loadId: this.#loadId, rows });
    };
    const lookup = contacts.lookUp(numbers, region);
    // Lets the requests leave: the contacts are then looked up while the events cross to the page.
    await wait(0);
    if (run !== this.#latestRun) return;
    this.#postNewEvents(events);
    await within(patienceMs, lookup, postRows);
    const isAnswered = await lookup;
    postRows();
    if (isAnswered) return;
    // After a failed lookup the customers would stay unknown until the next call.
    await wait(LOOKUP_RETRY_MS);
    if (run === this.#latestRun) this.regroup();
  }
}
