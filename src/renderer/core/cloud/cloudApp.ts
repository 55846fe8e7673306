/*
 * Sets up the Firebase app and its sign-in on first demand and gives later callers in the same
 * page or worker that same pair. If the build settings name a local host, sign-in talks to an
 * emulator there.
 */
import { type FirebaseApp, initializeApp } from 'firebase/app';
import { type Auth, connectAuthEmulator, indexedDBLocalPersistence, initializeAuth } from 'firebase/auth';
import { getBuildSettings } from '@/renderer/data';

export type Cloud = { app: FirebaseApp; auth: Auth };

let cloud: Cloud | undefined;

/** Starts the cloud clients of this page or worker. Workers share the page's sign-in. */
export function startCloud(): Cloud {
  if (cloud) return cloud;
  const settings = getBuildSettings();
  const app = initializeApp({
    apiKey: settings.VITE_FIREBASE_API_KEY,
    authDomain: settings.VITE_FIREBASE_AUTH_DOMAIN,
    projectId: settings.VITE_FIREBASE_PROJECT_ID,
    storageBucket: settings.VITE_FIREBASE_STORAGE_BUCKET,
    messagingSenderId: settings.VITE_FIREBASE_MESSAGING_SENDER_ID,
    appId: settings.VITE_FIREBASE_APP_ID,
  });
  // Workers can open IndexedDB but not local storage, so this is where both find the sign-in.
  const auth = initializeAuth(app, { persistence: indexedDBLocalPersistence });
  const host = getLocalHost();
  // Has to happen before the sign-in client sends its first request.
  if (host) connectAuthEmulator(auth, host.origin, { disableWarnings: true });
  cloud = { app, auth };
  return cloud;
}

/** Where a service of our own stands in for the cloud. */
export function getLocalHost() {
  const address = getBuildSettings().VITE_FIREBASE_HOST;
  if (!address) return undefined;
  const { origin, hostname, port } = new URL(address);
  // `URL` gives an empty port for plain `http` on its default, which becomes 80 here.
  return { origin, hostname, port: Number(port || 80) };
}

export const getCloudAuth = (): Auth => startCloud().auth;
