import { localStore } from '@/shared/localStore';

const createFirestoreWorker = (name?: string) =>
  new Worker(new URL('./firestoreWorker.ts', import.meta.url), { type: 'module', name });

/**
 * The first view waits for this worker's first documents. Where somebody is signed in it therefore starts before the
 * rest of the page's script, which imports this module first; but not when the address brings the login server's
 * answer, since that may be another person's.
 */
let earlyWorker = localStore.getItem('loginTokens') && !location.search ? createFirestoreWorker() : undefined;
// One that fails before anybody listens is lost without a word.
earlyWorker?.addEventListener('error', () => {
  earlyWorker = undefined;
});

export function takeFirestoreWorker(): Worker {
  const worker = earlyWorker ?? createFirestoreWorker();
  earlyWorker = undefined;
  return worker;
}
