import { createApiClient } from '@/renderer/core/http';
import { updateUser } from '@/renderer/store';

export async function setZelPbxDnd(webuserId: string, value: boolean): Promise<void> {
  const client = await createApiClient();
  await client.put(`/v3/users/${webuserId}/presence/activities/dnd`, { value });
}

/** The classic PBX reads the switch from the user's document. */
export async function setDoNotDisturb(
  userId: string,
  isAvailable: boolean,
  hasZelPbx = false,
  webuserId?: string,
): Promise<void> {
  if (!hasZelPbx) return updateUser(userId, { isDnd: !isAvailable });
  if (webuserId) await setZelPbxDnd(webuserId, !isAvailable);
}
