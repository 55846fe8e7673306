import type { FirebaseStorage } from 'firebase/storage';
import { whenWritable } from '../writeGate';
import { getLocalHost, startCloud } from './cloudApp';

const FUNCTIONS_REGION = 'europe-west3';

/**
 * The client of the document database, loaded when the page first reads or writes a document itself. What is live
 * comes from the relay worker. Nobody gets it before the server has confirmed the user.
 */
export async function loadDatabase() {
  await whenWritable();
  const database = await import('./database');
  await database.roomChecked;
  return database;
}

let storage: Promise<FirebaseStorage> | undefined;

/** Cloud storage, loaded when it is first used. */
export function getCloudStorage(): Promise<FirebaseStorage> {
  storage ??= import('firebase/storage').then(({ connectStorageEmulator, getStorage }) => {
    const client = getStorage(startCloud().app);
    const host = getLocalHost();
    if (host) connectStorageEmulator(client, host.hostname, host.port);
    return client;
  });
  storage.catch(() => {
    storage = undefined;
  });
  return storage;
}

/** Uploads a file and gives the address to download it from. */
export async function uploadFile(path: string, file: Blob): Promise<string> {
  const [client, { getDownloadURL, ref, uploadBytes }] = await Promise.all([
    getCloudStorage(),
    import('firebase/storage'),
  ]);
  const { ref: uploaded } = await uploadBytes(ref(client, path), file);
  return getDownloadURL(uploaded);
}

/** `address` names bucket and file: `gs://bucket/folder/file`. */
export async function downloadFile(address: string): Promise<ArrayBuffer> {
  const [client, { getBytes, ref }] = await Promise.all([getCloudStorage(), import('firebase/storage')]);
  return getBytes(ref(client, address));
}

type CloudCall = <Result>(name: string, data?: unknown) => Promise<Result>;
let call: Promise<CloudCall> | undefined;

/** Calls one of the service's cloud functions. */
export async function callCloudFunction<Result = unknown>(name: string, data?: unknown): Promise<Result> {
  call ??= import('firebase/functions').then(({ connectFunctionsEmulator, getFunctions, httpsCallable }) => {
    const client = getFunctions(startCloud().app, FUNCTIONS_REGION);
    const host = getLocalHost();
    if (host) connectFunctionsEmulator(client, host.hostname, host.port);
    return async <Answer>(functionName: string, request?: unknown) =>
      (await httpsCallable<unknown, Answer>(client, functionName)(request)).data;
  });
  call.catch(() => {
    call = undefined;
  });
  return (await call)<Result>(name, data);
}
