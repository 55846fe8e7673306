/*
 * Renders the current user as an avatar, alone or with name, status note and presence label. The
 * status comes from the caller, who may have overruled the stored one, while note and times are
 * read from the user's webuser.
 */
import { getWebuserAvatarUrl } from '@/renderer/contacts/getWebuserAvatarUrl';
import { formatPersonName } from '@/renderer/core/crm/contactNames';
import { useCurrentUser, useWebuser } from '@/renderer/store';
import { Avatar, PresenceStatusLabel } from '@/renderer/ui';
import { PersonSummary } from '../PersonSummary';

type OwnProfileProps = { status: string | undefined; showRelativeTime?: boolean; hasOnlyAvatar?: boolean };

export function OwnProfile({ status, showRelativeTime, hasOnlyAvatar }: OwnProfileProps) {
  const user = useCurrentUser();
  const webuser = useWebuser(user.webUserId);
  const name = formatPersonName(user.firstName, user.lastName);
  // Without a webuser the avatar falls back to the picture in the user's own document.
  const avatarUrl = webuser ? getWebuserAvatarUrl(user, webuser) : user.avatarUrl;
  const avatar = <Avatar type="contact" size="small" name={name} src={avatarUrl} status={status} />;
  // This return stands after the hooks, so collapsing the sidebar doesn't change their order.
  if (hasOnlyAvatar) return avatar;

  return (
    <PersonSummary avatar={avatar} name={name} statusNote={webuser?.statusNote}>
      {status && (
        <PresenceStatusLabel
          status={status}
          showRelativeTime={showRelativeTime}
          statusLastUpdatedAt={webuser?.zelPbxStatusLastUpdatedAt}
          statusValidUntil={webuser?.zelPbxStatusValidUntil}
        />
      )}
    </PersonSummary>
  );
}
