/*
 * Runs as a web worker and turns the page's messages into at most one current inbox load, whose
 * answers go back through `edges`. The database, the login and the contact lookup are set up once
 * and shared by all loads. Messages other than RECONNECT wait for the first login and then act on
 * `load`, which a new request replaces and a clearing empties.
 */
import { onAuthStateChanged } from 'firebase/auth';
import { memoryLocalCache } from 'firebase/firestore';
import { setLanguageSource } from '@/i18n';
import { startCloud } from '@/renderer/core/cloud/cloudApp';
import { createDatabase, reconnectDatabase } from '@/renderer/core/cloud/createDatabase';
import { ContactLookup } from './ContactLookup';
import { configureContactsApiClient } from './configureContactsApiClient';
import { type InboxEdges, InboxLoad } from './InboxLoad';
import { InboxLoadRequestSchema, type InboxWorkerRequest } from './inboxWorkerMessages';
import { createInboxSubscriber } from './subscribeToInboxEvents';

const { auth } = startCloud();
const database = createDatabase(memoryLocalCache());
const edges: InboxEdges = {
  subscribe: createInboxSubscriber(database),
  contacts: new ContactLookup(configureContactsApiClient(auth)),
  post: (answer) => postMessage(answer),
};
let load: InboxLoad | undefined;

/** The database ends all listeners for good when the cloud login ends, even if the next one follows at once. */
const signedIn = new Promise<void>((resolve) => {
  onAuthStateChanged(auth, (user) => {
    if (!user) return;
    // At the first login there is no load yet, since requests wait for `signedIn`. At later ones
    // the current load has to listen again.
    load?.listen();
    resolve();
  });
});

function handleInboxWorkerMessage(message: InboxWorkerRequest): void {
  if (message.type === 'CONTACTS_CHANGED') load?.regroup();
  if (message.type === 'RESET_CONTACT_LOOKUP_MAP') edges.contacts.reset();
  if (message.type !== 'CLEAR_SUBSCRIPTION' && message.type !== 'LOAD_INBOX_EVENTS') return;
  const lastLoad = load;
  // Emptied before the new load starts, so that a request that can't be parsed leaves no old load
  // behind for later messages.
  load = undefined;
  if (message.type === 'LOAD_INBOX_EVENTS') startLoad(message);
  // Last, because the database's client sends one message at a time: the new channel would wait for the answer.
  lastLoad?.stop();
}

function startLoad(message: Extract<InboxWorkerRequest, { type: 'LOAD_INBOX_EVENTS' }>): void {
  try {
    const request = InboxLoadRequestSchema.parse(message.data);
    setLanguageSource(() => request.locale);
    load = new InboxLoad(message.loadId, request, edges);
  } catch (error) {
    console.error('Error in InboxWorker', error);
    edges.post({ type: 'ROWS', loadId: message.loadId, rows: [] });
  }
}

addEventListener('message', async ({ data }: MessageEvent<InboxWorkerRequest>) => {
  // Handled before the wait, so it takes effect even while nobody is logged in.
  if (data.type === 'RECONNECT') return reconnectDatabase(database);
  await signedIn;
  handleInboxWorkerMessage(data);
});
