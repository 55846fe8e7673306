import { getWebuserAvatarUrl } from '@/renderer/contacts/getWebuserAvatarUrl';
import type { Timestamp } from '@/renderer/data';
import type { ChannelMemberInfo, CurrentUser, Webuser } from '@/renderer/store';

export type ChannelMemberView = {
  /** Of the member's webuser. */
  id: string;
  firstName: string;
  lastName: string;
  avatarUrl: string | null;
  dialedIn: boolean;
  status: string;
  statusNote: string | null;
  statusLastUpdatedAt: Timestamp | null;
  statusValidUntil: Timestamp | null;
};

type User = Pick<CurrentUser, 'webUserId' | 'avatarUrl' | 'sortContactsBy'>;

const { compare } = new Intl.Collator();

/** The classic PBX reports a member's presence channel by channel, the zel PBX once for all. */
const getMemberStatus = (memberInfo: ChannelMemberInfo, webuser: Webuser, hasZelPbx: boolean): string =>
  hasZelPbx ? (webuser.zelPbxStatus ?? 'UNKNOWN') : memberInfo.status;

/** The user first, then those who are dialed in, each by name. A member who isn't a known colleague is left out. */
export function buildMemberRows(
  memberInfos: readonly ChannelMemberInfo[],
  webusers: readonly Webuser[],
  user: User,
  hasZelPbx: boolean,
): ChannelMemberView[] {
  const webusersById = new Map(webusers.map((webuser) => [webuser.id, webuser]));
  const rows = memberInfos.flatMap((memberInfo): ChannelMemberView | [] => {
    const webuser = webusersById.get(memberInfo.id);
    if (!webuser) return [];
    return {
      id: webuser.id,
      firstName: webuser.firstName,
      lastName: webuser.lastName,
      avatarUrl: getWebuserAvatarUrl(user, webuser),
      dialedIn: memberInfo.dialedIn,
      status: getMemberStatus(memberInfo, webuser, hasZelPbx),
      statusNote: webuser.statusNote ?? null,
      statusLastUpdatedAt: (hasZelPbx && webuser.zelPbxStatusLastUpdatedAt) || null,
      statusValidUntil: (hasZelPbx && webuser.zelPbxStatusValidUntil) || null,
    };
  });

  const rank = ({ id, dialedIn }: ChannelMemberView) => (id === user.webUserId ? 0 : dialedIn ? 1 : 2);
  const [first, second] =
    user.sortContactsBy === 'LAST_NAME'
      ? (['lastName', 'firstName'] as const)
      : (['firstName', 'lastName'] as const);
  return rows.sort(
    (a, b) => rank(a) - rank(b) || compare(a[first], b[first]) || compare(a[second], b[second]),
  );
}

/** The number on the tab. Unlike the filter, it leaves out who is available in this channel only. */
export const countAvailableMembers = (
  memberInfos: readonly ChannelMemberInfo[],
  findWebuser: (id: string) => Webuser | undefined,
  hasZelPbx: boolean,
): number =>
  memberInfos.filter((memberInfo) => {
    const webuser = findWebuser(memberInfo.id);
    return memberInfo.dialedIn && webuser && getMemberStatus(memberInfo, webuser, hasZelPbx) === 'ONLINE';
  }).length;
