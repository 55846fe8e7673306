/*
 * Builds the icon and name under which a call's target is shown, and renders them side by side.
 * The builders lean on one another: a number becomes its contact if there is one, and a contact
 * becomes an avatar. They return plain data instead of a finished element, so a caller can swap
 * the icon and keep the name.
 */
import type { ReactNode } from 'react';
import { k, t } from '@/i18n';
import { formatPersonName, getContactDisplayName } from '@/renderer/core/crm/contactNames';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import type { Channel, CurrentUser } from '@/renderer/store';
import { Avatar, type AvatarType, ChannelIcon } from '@/renderer/ui';
import styles from './targetViews.module.css';

/** Where a call went. */
export type TargetView = { icon: ReactNode; targetName: string };

export const TargetNameWithIcon = ({ icon, targetName }: TargetView) => (
  <span className={styles.target}>
    {icon}
    <span className={styles.name}>{targetName}</span>
  </span>
);

export const avatarTarget = (type: AvatarType, targetName: string, src?: string | null): TargetView => ({
  icon: <Avatar type={type} size="aismall" name={targetName} src={src} tooltip={false} />,
  targetName,
});

export const contactTarget = (contact: ContactRecord): TargetView =>
  avatarTarget('contact', getContactDisplayName(contact).title, contact.avatarUrl);

export const numberTarget = (contact: ContactRecord | undefined, localizedNumber: string): TargetView =>
  contact ? contactTarget(contact) : avatarTarget('unknown', localizedNumber);

/** The user's personal channel goes by the user's name; a channel that the user can't see stays nameless. */
export function channelTarget(channel: Channel | undefined, user: CurrentUser): TargetView {
  // Has to come first, since the lines below read the channel's type and call its methods.
  if (!channel) return { icon: <ChannelIcon isLocked />, targetName: t(k.global_call_forwardedInfo_locked) };
  if (channel.channelType === 'personal') {
    // Name and picture are taken from `user`, so it has to be the one whose channels these are.
    return avatarTarget('contact', formatPersonName(user.firstName, user.lastName), user.avatarUrl);
  }
  return { icon: <ChannelIcon icon={channel.getIcon()} />, targetName: channel.getName() };
}
