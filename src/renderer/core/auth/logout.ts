import { signOut } from 'firebase/auth';
import { localStore } from '@/shared/localStore';
import { getCloudAuth } from '../cloud';
import { holdInThisWindow } from '../windowLocks';
import { finishTasks } from './beforeLeaving';
import { endLogin } from './loginServer';
import { dropTokens, readTokens } from './tokenStore';

/** Ends the login on the server, then on this machine. Rejects, still signed in, when the server can't be reached. */
export async function logout(): Promise<void> {
  await finishTasks();
  const tokens = readTokens();
  localStore.setItem('asksForPassword', 'true');
  const release = holdInThisWindow('sign-out');
  try {
    if (tokens) await endLogin(tokens.refreshToken);
    dropTokens();
  } finally {
    release();
  }
  await signOut(getCloudAuth());
}
