import { k, t } from '@/i18n';
import { getWebuserAvatarUrl } from '@/renderer/contacts/getWebuserAvatarUrl';
import { formatPersonName } from '@/renderer/core/crm/contactNames';
import { useAppSelector, useCurrentUser, useWebuser } from '@/renderer/store';

/** The colleague who owns a call. Nobody while the colleagues aren't known. */
export function useEventOwner(ownerId: string | null) {
  const user = useCurrentUser();
  const webuser = useWebuser(ownerId);
  // The user is one of them, so an empty list is one that hasn't come.
  const areColleaguesKnown = useAppSelector(({ account }) => account.webusers.length > 0);
  const person = ownerId === user.webUserId ? user : webuser;
  if (!ownerId || (!person && !areColleaguesKnown)) return undefined;
  if (!person) {
    return { name: t(k.contactDialogItemOwner_deactivatedUser_text), avatarUrl: null, hasLeft: true };
  }
  return {
    hasLeft: false,
    name: formatPersonName(person.firstName, person.lastName),
    avatarUrl: getWebuserAvatarUrl(user, webuser ?? { id: ownerId }),
  };
}
