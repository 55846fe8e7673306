import { localLogout } from '@/renderer/core/auth';
import { loadDatabase } from '@/renderer/core/cloud';
import { appLogger, schemaLogger } from '@/renderer/core/logging';
import { documentPaths } from '@/renderer/core/paths';
import { within } from '@/renderer/core/waiting';
import { UserDocumentSchema } from '@/renderer/data';
import type { User } from '../documents/users';
import { firestoreWorkerClient } from './firestoreWorkerClient';

const LOGOUT_LIMIT_MS = 3000;

/** A signed-in user without a document can't go on: forget everything local and start at the login again. */
async function startOver(): Promise<void> {
  try {
    const { clearIndexedDbPersistence, getDatabase, terminate } = await loadDatabase();
    await terminate(getDatabase());
    await clearIndexedDbPersistence(getDatabase());
  } catch (error) {
    appLogger.error('Could not clear the local documents', error);
  }
  // Reloaded while still signed in, the page would come straight back here.
  await within(LOGOUT_LIMIT_MS, localLogout()).catch((error) => appLogger.error('Could not log out', error));
  location.reload();
}

export const subscribeToUser = (onUpdate: (user: User) => void, uid: string): (() => void) =>
  firestoreWorkerClient.onDocSnapshot(
    documentPaths.user(uid),
    ({ data }) => {
      if (!data) {
        appLogger.error(`Could not get user data for userId ${uid} -> resetting firestore and reloading`);
        void startOver();
        return;
      }
      const result = UserDocumentSchema.safeParse(data);
      if (result.success) onUpdate({ ...result.data, id: uid });
      else schemaLogger.warn('User has invalid format', result.error);
    },
    (error) => appLogger.error('Could not subscribe to User in Firestore', error),
  );
