import {
  connectFirestoreEmulator,
  disableNetwork,
  enableNetwork,
  type Firestore,
  initializeFirestore,
  type MemoryLocalCache,
  type PersistentLocalCache,
} from 'firebase/firestore';
import { getLocalHost, startCloud } from './cloudApp';

/** The document database's client of this page or worker; each may have one. */
export function createDatabase(localCache: MemoryLocalCache | PersistentLocalCache): Firestore {
  const database = initializeFirestore(startCloud().app, { ignoreUndefinedProperties: true, localCache });
  const host = getLocalHost();
  if (host) connectFirestoreEmulator(database, createOwnHostname(), host.port);
  return database;
}

/** Connects at once: the longer an outage, the longer the client waits between its attempts, up to 90 seconds. */
export async function reconnectDatabase(database: Firestore): Promise<void> {
  await disableNetwork(database);
  await enableNetwork(database);
}

/**
 * Each client keeps two connections open and a browser opens six per host, so the third client would hang. Every
 * name below .localhost leads to this machine: each client takes one, and six connections, of its own.
 */
const createOwnHostname = () => `${crypto.randomUUID()}.localhost`;
