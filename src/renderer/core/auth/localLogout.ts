/*
 * Drops the login's tokens before the Firebase sign-out, so they are gone even if that rejects.
 */
import { signOut } from 'firebase/auth';
import { getCloudAuth } from '../cloud';
import { appLogger } from '../logging';
import { dropTokens } from './tokenStore';

/** Signs out on this machine only. */
export async function localLogout(): Promise<void> {
  appLogger.info('Local logout — invalidating tokens without Keycloak backchannel');
  dropTokens();
  await signOut(getCloudAuth());
}
