import { getWebuserAvatarUrl } from '@/renderer/contacts/getWebuserAvatarUrl';
import { formatPersonName } from '@/renderer/core/crm/contactNames';
import { useCurrentUser, useWebuser } from '@/renderer/store';

/** The colleague who owns a call; nobody when they have left the account. */
export function useEventOwner(ownerId: string | null) {
  const user = useCurrentUser();
  const webuser = useWebuser(ownerId);
  const person = ownerId === user.webUserId ? user : webuser;
  if (!ownerId || !person) return undefined;
  return {
    name: formatPersonName(person.firstName, person.lastName),
    avatarUrl: getWebuserAvatarUrl(user, webuser ?? { id: ownerId }),
  };
}
