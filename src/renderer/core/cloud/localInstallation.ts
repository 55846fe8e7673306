import type { FirebaseApp } from 'firebase/app';

const DATABASE = 'firebase-installations-database';
const STORE = 'firebase-installations-store';
const REGISTERED = 2;
const YEAR_MS = 365 * 24 * 3600 * 1000;

declare global {
  var FIREBASE_REMOTE_CONFIG_URL_BASE: string | undefined;
}

/**
 * The SDK registers each installation at an address that can't be changed. With a service of our own it finds one
 * that is registered already, asks nobody and fetches the configuration from that service.
 */
export async function prepareLocalInstallation({ name, options }: FirebaseApp, origin: string) {
  globalThis.FIREBASE_REMOTE_CONFIG_URL_BASE = origin;
  const database = await new Promise<IDBDatabase>((resolve, reject) => {
    const request = indexedDB.open(DATABASE, 1);
    request.onupgradeneeded = () => request.result.createObjectStore(STORE);
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
  await new Promise((resolve, reject) => {
    const transaction = database.transaction(STORE, 'readwrite');
    transaction.oncomplete = resolve;
    transaction.onerror = () => reject(transaction.error);
    const authToken = {
      token: 'local',
      requestStatus: REGISTERED,
      expiresIn: YEAR_MS,
      creationTime: Date.now(),
    };
    transaction
      .objectStore(STORE)
      .put(
        { fid: 'c0000000000000000000Aa', registrationStatus: REGISTERED, refreshToken: 'local', authToken },
        `${name}!${options.appId}`,
      );
  });
  database.close();
}
