import { onAuthStateChanged } from 'firebase/auth';
import { memoryLocalCache } from 'firebase/firestore';
import { startCloud } from '@/renderer/core/cloud/cloudApp';
import { createDatabase, reconnectDatabase } from '@/renderer/core/cloud/createDatabase';
import { createDocumentRelay } from './documentRelay';
import type { FirestoreWorkerAnswer, FirestoreWorkerRequest } from './firestoreWorkerMessages';

const { auth } = startCloud();
// Only pages keep documents on disk: a worker can't take part in the windows' common cache.
const database = createDatabase(memoryLocalCache());
const { handleFirestoreWorkerMessage, listenAnew } = createDocumentRelay(database, postSoon);

/** The worker can start sooner than the sign-in is complete, and nobody else gets to see a document. */
const signedIn = new Promise<void>((resolve) => {
  onAuthStateChanged(auth, (user) => {
    if (!user) return;
    listenAnew();
    resolve();
  });
});

addEventListener('message', async ({ data }: MessageEvent<FirestoreWorkerRequest>) => {
  if (data.type === 'RECONNECT') return reconnectDatabase(database);
  await signedIn;
  handleFirestoreWorkerMessage(data);
});

const answers: FirestoreWorkerAnswer[] = [];

/** The database tells many listeners one after the other. Sent together, their news are drawn at once. */
function postSoon(answer: FirestoreWorkerAnswer): void {
  if (answers.push(answer) === 1) setTimeout(() => postMessage(answers.splice(0)));
}
