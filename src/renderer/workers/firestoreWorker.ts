import { memoryLocalCache } from 'firebase/firestore';
import { createDatabase } from '@/renderer/core/cloud/createDatabase';
import { createDocumentRelay } from './documentRelay';
import type { FirestoreWorkerRequest } from './firestoreWorkerMessages';

// Only pages keep documents on disk: a worker can't take part in the windows' common cache.
const database = createDatabase(memoryLocalCache());
const relay = createDocumentRelay(database, (answer) => postMessage(answer));

addEventListener('message', ({ data }: MessageEvent<FirestoreWorkerRequest>) => relay(data));
