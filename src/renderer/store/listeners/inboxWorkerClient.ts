import EventEmitter from 'eventemitter3';
import { createRowAssembler } from '@/renderer/workers/inbox/createRowAssembler';
import type {
  GroupedInboxEvent,
  InboxLoadRequest,
  InboxWorkerAnswer,
  InboxWorkerRequest,
} from '@/renderer/workers/inbox/inboxWorkerMessages';
import { runWorker } from '@/renderer/workers/runWorker';

const createInboxWorker = (name?: string) =>
  new Worker(new URL('../../workers/inbox/inboxWorker.ts', import.meta.url), { type: 'module', name });

type InboxWorkerEvents = {
  /** The worker has the list and reads it. */
  'inbox-received': () => void;
  'grouped-inbox-events': (rows: GroupedInboxEvent[]) => void;
};

/** The inbox as rows, grouped off the page's thread. */
class InboxWorkerClient extends EventEmitter<InboxWorkerEvents> {
  #inboxWorker: Worker | null = null;
  #stopWorker = () => {};
  /** What the worker follows, for one that has to take its place. */
  #load: InboxWorkerRequest | null = null;
  #loadId = 0;
  #assembler = createRowAssembler();

  /** Unless it runs already. It is large and no call needs it, so the app doesn't start with it. */
  createWorker(): void {
    if (this.#inboxWorker) return;
    this.#stopWorker = runWorker<InboxWorkerAnswer>(
      createInboxWorker,
      (worker) => {
        this.#inboxWorker = worker;
        if (this.#load) this.#send(this.#load);
      },
      (answer) => this.#receive(answer),
    );
  }

  destroy(): void {
    this.#stopWorker();
    this.#inboxWorker = null;
    this.#load = null;
  }

  /** Follows a channel in place of the one before: the whole list comes with every change. */
  loadGroupedEvents(data: InboxLoadRequest): void {
    this.createWorker();
    this.#leaveLoad();
    this.#load = { type: 'LOAD_INBOX_EVENTS', loadId: this.#loadId, data };
    this.#send(this.#load);
  }

  clearSubscription(): void {
    this.#leaveLoad();
    const loadId = this.#loadId;
    // When the channel changes, the next request follows at once and replaces this one.
    queueMicrotask(() => {
      if (this.#loadId === loadId) this.#send({ type: 'CLEAR_SUBSCRIPTION' });
    });
  }

  /** An event of the followed channel, without its transcript. */
  findEvent = (id: string) => this.#assembler.findEvent(id);

  /** Groups anew after contacts have changed. */
  update(): void {
    this.#send({ type: 'CONTACTS_CHANGED' });
  }

  resetContactLookupMap(): void {
    this.#send({ type: 'RESET_CONTACT_LOOKUP_MAP' });
  }

  /** Lets the worker's database try at once, as the service can be reached again. */
  reconnect(): void {
    this.#send({ type: 'RECONNECT' });
  }

  /** Answers to the load before may still be on their way. */
  #leaveLoad(): void {
    this.#loadId++;
    this.#load = null;
    this.#assembler = createRowAssembler();
  }

  #receive(answer: InboxWorkerAnswer): void {
    if (answer.loadId !== this.#loadId) return;
    if (answer.type === 'RECEIVED') this.emit('inbox-received');
    else if (answer.type === 'EVENTS') this.#assembler.addEvents(answer.events);
    else this.emit('grouped-inbox-events', this.#assembler.assemble(answer.rows));
  }

  #send(request: InboxWorkerRequest): void {
    try {
      this.#inboxWorker?.postMessage(request);
    } catch (error) {
      console.error('Could not send message', error);
    }
  }
}

export const inboxWorkerClient = new InboxWorkerClient();
