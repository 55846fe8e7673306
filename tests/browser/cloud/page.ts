/*
 * Gathers the Firebase functions, the app's own auth, cloud and store functions and the push
 * client into one object and puts it on the global scope, where tests reach it through evaluate.
 * When the address carries a sign-in code, the sign-in is finished first; isSignedIn is set last,
 * so a test that waits for it finds the auth state settled.
 */
import * as firestore from 'firebase/firestore';
import { getBytes, ref, uploadBytes, uploadBytesResumable } from 'firebase/storage';
import Pusher from 'pusher-js/with-encryption';
import * as auth from '@/renderer/core/auth';
import * as cloud from '@/renderer/core/cloud';
import { getCloudStorage } from '@/renderer/core/cloud/cloudServices';
import { createDatabase } from '@/renderer/core/cloud/createDatabase';
import { getDatabase } from '@/renderer/core/cloud/database';
import { Timestamp } from '@/renderer/data';
import * as store from '@/renderer/store';
import { setWebhookConfig } from '@/renderer/store/documents/accountSettings';

/** What the tests call in the page: the real clients, connected as the app connects them. */
const page = {
  ...firestore,
  ...auth,
  ...cloud,
  createDatabase,
  getDatabase,
  getCloudStorage,
  ...store,
  setWebhookConfig,
  records: { Timestamp },
  storage: { getBytes, ref, uploadBytes, uploadBytesResumable },
  Pusher,
  isSignedIn: false,
  seen: [] as string[],
};

declare global {
  var sdk: typeof page;
}
globalThis.sdk = page;

const answer = new URLSearchParams(location.search);
if (answer.has('code')) {
  await auth.completeSignIn(answer);
  await auth.signInToCloud();
  // Takes the code out of the address, so that a reload doesn't try to redeem it again.
  history.replaceState(null, '', '/');
} else await cloud.getCloudAuth().authStateReady();
page.isSignedIn = !!auth.getCurrentUid();
