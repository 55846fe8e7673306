/*
 * Turns do-not-disturb on or off through one of two routes: a flag on the user's document, or a
 * REST call for accounts with hasZelPbx.
 */
import { createApiClient } from '@/renderer/core/http';
import { restPath } from '@/renderer/core/paths';
import { updateUser } from '@/renderer/store';

export async function setZelPbxDnd(webuserId: string, value: boolean): Promise<void> {
  const client = await createApiClient();
  await client.put(restPath`/v3/users/${webuserId}/presence/activities/dnd`, { value });
}

/** The classic PBX reads the switch from the user's document. */
export async function setDoNotDisturb(
  userId: string,
  isAvailable: boolean,
  hasZelPbx = false,
  webuserId?: string,
): Promise<void> {
  // Availability is the opposite of the flag: isAvailable true stores isDnd false.
  if (!hasZelPbx) return updateUser(userId, { isDnd: !isAvailable });
  if (webuserId) await setZelPbxDnd(webuserId, !isAvailable);
}
