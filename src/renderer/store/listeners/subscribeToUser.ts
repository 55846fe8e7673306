import { localLogout, setAsksForPassword } from '@/renderer/core/auth';
import { appLogger } from '@/renderer/core/logging';
import { documentPaths } from '@/renderer/core/paths';
import { within } from '@/renderer/core/waiting';
import { UserDocumentSchema } from '@/renderer/data';
import type { User } from '../documents/users';
import { subscribeToDocument } from './subscribeToDocument';

const LOGOUT_LIMIT_MS = 3000;

/** A signed-in user without a document can't go on: forget everything local and start at the login again. */
async function startOver(): Promise<void> {
  try {
    // Not `loadDatabase`, which waits for this user to be confirmed.
    const { clearIndexedDbPersistence, getDatabase, terminate } = await import(
      '@/renderer/core/cloud/database'
    );
    await terminate(getDatabase());
    await clearIndexedDbPersistence(getDatabase());
  } catch (error) {
    appLogger.error('Could not clear the local documents', error);
  }
  setAsksForPassword(true);
  // Reloaded while still signed in, the page would come straight back here.
  await within(LOGOUT_LIMIT_MS, localLogout()).catch((error) => appLogger.error('Could not log out', error));
  location.reload();
}

export const subscribeToUser = (onUpdate: (user: User) => void, uid: string): (() => void) =>
  subscribeToDocument({
    path: documentPaths.user(uid),
    schema: UserDocumentSchema,
    describeInvalid: () => 'User has invalid format',
    errorText: 'Could not subscribe to User in Firestore',
    onUpdate: (user) => onUpdate({ ...user, id: uid }),
    onMissing: () => {
      appLogger.error(`Could not get user data for userId ${uid} -> resetting firestore and reloading`);
      void startOver();
    },
  });
