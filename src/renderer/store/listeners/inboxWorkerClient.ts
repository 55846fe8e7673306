import EventEmitter from 'eventemitter3';
import type { InboxLoadRequest, InboxWorkerRequest } from '@/renderer/workers/inboxWorkerMessages';

const createInboxWorker = (name?: string) =>
  new Worker(new URL('../../workers/inboxWorker.ts', import.meta.url), { type: 'module', name });

type LoadArguments = [
  accountId: string,
  channelId: string,
  locale: string,
  phoneNumberRegion: string,
  selectedTab: InboxLoadRequest['selectedTab'],
  cutoffTimestamp?: number,
];

/** The inbox as rows, grouped off the page's thread. Without a running worker nothing is asked and nothing comes. */
export class InboxWorkerClient extends EventEmitter<{ 'grouped-inbox-events': (rows: unknown[]) => void }> {
  #inboxWorker: Worker | null = null;

  createWorker(): void {
    this.destroy();
    this.#inboxWorker = createInboxWorker();
    this.#inboxWorker.onmessage = ({ data }: MessageEvent<unknown[]>) =>
      this.emit('grouped-inbox-events', data);
  }

  destroy(): void {
    this.#inboxWorker?.terminate();
    this.#inboxWorker = null;
  }

  /** Follows a channel: a new list comes with every change. */
  async loadGroupedEvents(...args: LoadArguments): Promise<void> {
    this.#send({ type: 'LOAD_INBOX_EVENTS', data: toRequest(args) });
  }

  /** Asks for one list. */
  async getGroupedEvents(...args: LoadArguments): Promise<void> {
    this.#send({ type: 'GET_GROUPED_EVENTS', data: toRequest(args) });
  }

  clearSubscription(): void {
    this.#send({ type: 'CLEAR_SUBSCRIPTION' });
  }

  /** Groups anew after contacts have changed. */
  update(): void {
    this.#send({ type: 'CONTACTS_CHANGED' });
  }

  resetContactLookupMap(): void {
    this.#send({ type: 'RESET_CONTACT_LOOKUP_MAP' });
  }

  #send(request: InboxWorkerRequest): void {
    try {
      this.#inboxWorker?.postMessage(request);
    } catch (error) {
      console.error('Could not send message', error);
    }
  }
}

function toRequest(args: LoadArguments): InboxLoadRequest {
  const [accountId, channelId, locale, phoneNumberRegion, selectedTab, cutoffTimestamp] = args;
  return { accountId, channelId, locale, phoneNumberRegion, selectedTab, cutoffTimestamp };
}

export const inboxWorkerClient = new InboxWorkerClient();
