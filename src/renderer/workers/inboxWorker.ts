import type { InboxWorkerRequest } from './inboxWorkerMessages';

/** No screen shows an inbox yet. Whoever asks for its rows is answered as after any failure: with an empty list. */
addEventListener('message', ({ data: { type } }: MessageEvent<InboxWorkerRequest>) => {
  if (type !== 'LOAD_INBOX_EVENTS' && type !== 'GET_GROUPED_EVENTS') return;
  console.error('Error in InboxWorker', 'The inbox is not grouped yet');
  postMessage([]);
});
