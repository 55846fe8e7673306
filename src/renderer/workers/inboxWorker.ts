import type { InboxWorkerRequest } from './inboxWorkerMessages';

addEventListener('message', ({ data }: MessageEvent<InboxWorkerRequest>) => {
  if (data.type === 'LOAD_INBOX_EVENTS' || data.type === 'GET_GROUPED_EVENTS') {
    console.error('Error in InboxWorker', 'Inbox events are not grouped yet');
  }
});
