/*
 * Draws a channel's icon in a box that screen readers skip, so the channel's name has to come from
 * elsewhere. getContent chooses what goes inside, and a lock takes precedence over everything
 * else.
 */
import clsx from 'clsx';
import type { ReactNode } from 'react';
import { Icons, SolidIcons } from '@/renderer/assets/icons';
import type { ChannelIconInfo } from '@/renderer/store';
import styles from './ChannelIcon.module.css';

type ChannelIconProps = {
  icon?: ChannelIconInfo;
  isLocked?: boolean;
  hasBackground?: boolean;
  isActive?: boolean;
  className?: string;
};

export function ChannelIcon({ icon, isLocked, hasBackground = true, isActive, className }: ChannelIconProps) {
  return (
    <span aria-hidden="true" className={clsx(styles.box, hasBackground && styles.background, className)}>
      {getContent(icon, isLocked, isActive)}
    </span>
  );
}

function getContent(icon?: ChannelIconInfo, isLocked?: boolean, isActive?: boolean): ReactNode {
  if (isLocked) return <SolidIcons.Lock size={12} />;
  // A missing icon also ends here and leaves the box empty; only the personal channel has a
  // separate active form.
  if (icon?.type !== 'personal') return icon?.icon;
  return isActive ? <SolidIcons.Inbox /> : <Icons.Inbox />;
}
