import { onAuthStateChanged } from 'firebase/auth';
import { memoryLocalCache } from 'firebase/firestore';
import { startCloud } from '@/renderer/core/cloud/cloudApp';
import { createDatabase } from '@/renderer/core/cloud/createDatabase';
import { createDocumentRelay } from './documentRelay';
import type { FirestoreWorkerRequest } from './firestoreWorkerMessages';

const { auth } = startCloud();
// Only pages keep documents on disk: a worker can't take part in the windows' common cache.
const database = createDatabase(memoryLocalCache());
const { handleFirestoreWorkerMessage, listenAnew } = createDocumentRelay(database, (answer) =>
  postMessage(answer),
);

/** The worker can start sooner than the sign-in is complete, and nobody else gets to see a document. */
const signedIn = new Promise<void>((resolve) => {
  onAuthStateChanged(auth, (user) => {
    if (!user) return;
    listenAnew();
    resolve();
  });
});

addEventListener('message', async ({ data }: MessageEvent<FirestoreWorkerRequest>) => {
  await signedIn;
  handleFirestoreWorkerMessage(data);
});
