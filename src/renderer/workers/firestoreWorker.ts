import { startCloud } from '@/renderer/core/cloud/cloudApp';
import { createDocumentRelay } from './documentRelay';
import type { FirestoreWorkerRequest } from './firestoreWorkerMessages';

const relay = createDocumentRelay(startCloud().database, (answer) => postMessage(answer));

addEventListener('message', ({ data }: MessageEvent<FirestoreWorkerRequest>) => relay(data));
