import { type FirebaseApp, initializeApp } from 'firebase/app';
import { type Auth, connectAuthEmulator, indexedDBLocalPersistence, initializeAuth } from 'firebase/auth';
import {
  connectFirestoreEmulator,
  type Firestore,
  initializeFirestore,
  memoryLocalCache,
  persistentLocalCache,
  persistentMultipleTabManager,
} from 'firebase/firestore';
import { getBuildSettings } from '@/renderer/data';

export type Cloud = { app: FirebaseApp; auth: Auth; database: Firestore };

let cloud: Cloud | undefined;

/**
 * Starts the cloud clients of this page or worker. Workers share the page's sign-in; only pages keep documents on
 * disk, since a worker can't take part in the windows' common cache.
 */
export function startCloud(): Cloud {
  if (cloud) return cloud;
  const settings = getBuildSettings();
  const isPage = typeof window !== 'undefined';
  const app = initializeApp({
    apiKey: settings.VITE_FIREBASE_API_KEY,
    authDomain: settings.VITE_FIREBASE_AUTH_DOMAIN,
    projectId: settings.VITE_FIREBASE_PROJECT_ID,
    storageBucket: settings.VITE_FIREBASE_STORAGE_BUCKET,
    messagingSenderId: settings.VITE_FIREBASE_MESSAGING_SENDER_ID,
    appId: settings.VITE_FIREBASE_APP_ID,
  });
  const auth = initializeAuth(app, { persistence: indexedDBLocalPersistence });
  const database = initializeFirestore(app, {
    ignoreUndefinedProperties: true,
    localCache: isPage
      ? persistentLocalCache({ tabManager: persistentMultipleTabManager() })
      : memoryLocalCache(),
  });
  const host = getLocalHost();
  if (host) {
    connectAuthEmulator(auth, host.origin, { disableWarnings: true });
    connectFirestoreEmulator(database, createOwnHostname(), host.port);
  }
  cloud = { app, auth, database };
  return cloud;
}

/** Where a service of our own stands in for the cloud. */
export function getLocalHost() {
  const address = getBuildSettings().VITE_FIREBASE_HOST;
  if (!address) return undefined;
  const { origin, hostname, port } = new URL(address);
  return { origin, hostname, port: Number(port || 80) };
}

/**
 * Each client keeps two connections open and a browser opens six per host, so the third client would hang. Every
 * name below .localhost leads to this machine: each client takes one, and six connections, of its own.
 */
const createOwnHostname = () => `${crypto.randomUUID()}.localhost`;

/** The page's cloud app, or null before the start. */
export const getCloudApp = (): FirebaseApp | null => cloud?.app ?? null;
export const getCloudAuth = (): Auth => startCloud().auth;
/** The one client of the document database that this page or worker reads and writes with. */
export const getDatabase = (): Firestore => startCloud().database;
