import { signOut } from 'firebase/auth';
import { getCloudAuth } from '../cloud';
import { holdInThisWindow } from '../windowLocks';
import { finishTasks } from './beforeLeaving';
import { localLogout } from './localLogout';
import { endLogin } from './loginServer';
import { setAsksForPassword } from './signIn';
import { dropTokens, readTokens } from './tokenStore';

/** Ends the login on the server, then on this machine. Rejects, still signed in, when the server can't be reached. */
export async function logout(): Promise<void> {
  await finishTasks();
  const tokens = readTokens();
  setAsksForPassword(true);
  const release = holdInThisWindow('sign-out');
  try {
    if (tokens) await endLogin(tokens.refreshToken);
    dropTokens();
  } catch (error) {
    setAsksForPassword(false);
    throw error;
  } finally {
    release();
  }
  await signOut(getCloudAuth());
}

/** For somebody who has no other way out: signs out here also when the server can't be told. */
export async function logoutAnyway(): Promise<void> {
  await logout().catch(() => {
    setAsksForPassword(true);
    return localLogout();
  });
}
