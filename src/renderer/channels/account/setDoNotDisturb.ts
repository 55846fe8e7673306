import { presenceApi } from '@/renderer/core/api';
import { updateUser } from '@/renderer/store';

/** The classic PBX reads the switch from the user's document. */
export async function setDoNotDisturb(
  userId: string,
  isAvailable: boolean,
  hasZelPbx = false,
  webuserId?: string,
): Promise<void> {
  if (!hasZelPbx) return updateUser(userId, { isDnd: !isAvailable });
  if (webuserId) await presenceApi.setZelPbxDnd(webuserId, !isAvailable);
}
