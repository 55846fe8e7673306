import type { InboxWorkerRequest } from './inboxWorkerMessages';

/** No screen shows an inbox yet: whoever asks for its rows learns that there are none to be had. */
addEventListener('message', ({ data: { type } }: MessageEvent<InboxWorkerRequest>) => {
  if (type === 'LOAD_INBOX_EVENTS' || type === 'GET_GROUPED_EVENTS') {
    console.error('Error in InboxWorker', 'The inbox is not grouped yet');
  }
});
