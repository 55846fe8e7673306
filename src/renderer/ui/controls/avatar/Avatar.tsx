/*
 * Shows a picture at a fixed pixel size, with a presence badge when the status is known. Without
 * an address, or once the picture has failed to load, AvatarFallback takes its place. The failure
 * is kept together with its address, so that a new address gets a fresh try.
 */
import clsx from 'clsx';
import { memo, useState } from 'react';
import { k, t } from '@/i18n';
import { PresenceStatusIcon } from '../presence/PresenceStatusIcon';
import { getPresenceStatusLabel } from '../presence/PresenceStatusLabel';
import { Tooltip } from '../tooltip/Tooltip';
import styles from './Avatar.module.css';
import { AvatarFallback } from './AvatarFallback';
import { type AvatarSize, type AvatarType, avatarPixelSizes } from './avatarTypes';

/**
 * Not in step with the avatar: a 20 pixel xxsmall one has the same 12 pixel badge as a 44 pixel
 * large one.
 */
const badgePixelSizes: Record<AvatarSize, number> = {
  large: 12,
  medium: 10,
  small: 9,
  xsmall: 8,
  xxsmall: 12,
  aismall: 12,
};

export type AvatarProps = {
  type: AvatarType;
  src?: string | null;
  /**
   * When missing or empty, the translated text for an unknown contact stands in, and a contact
   * gets its initials from that.
   */
  name?: string | null;
  /** A presence value; UNKNOWN shows no badge. */
  status?: string;
  size?: AvatarSize;
  tooltip?: boolean;
  pulse?: boolean;
  emphasized?: boolean;
  /** Greyed whatever the status. */
  dimmed?: boolean;
};

/**
 * The props are all plain values, so memo's shallow comparison is enough to skip needless renders.
 */
export const Avatar = memo(function Avatar({
  type,
  src,
  name,
  status = 'UNKNOWN',
  size = 'medium',
  tooltip = true,
  pulse = false,
  emphasized = false,
  dimmed = false,
}: AvatarProps) {
  const [picture, setPicture] = useState({ src, hasFailed: false });
  // Setting state while rendering makes React start over before it paints, so the old failure
  // never hides the new picture. Only the latest address is remembered: going from a failed a.png
  // to b.png and back tries a.png again.
  if (picture.src !== src) setPicture({ src, hasFailed: false });
  const pixels = avatarPixelSizes[size];
  const hasBadge = status !== 'UNKNOWN';
  const isAway = dimmed || status === 'PERSONALLY_NOT_AVAILABLE' || status === 'OFFLINE';
  return (
    <span
      aria-hidden="true"
      className={clsx(styles.avatar, isAway && styles.away, emphasized && styles.emphasized)}
      style={{ width: pixels, height: pixels }}
    >
      {pulse && <span className={styles.pulse} />}
      <span className={clsx(styles.face, hasBadge && styles.notched)}>
        {src && !picture.hasFailed ? (
          <img
            src={src}
            alt=""
            width={pixels}
            height={pixels}
            onError={() => setPicture({ src, hasFailed: true })}
          />
        ) : (
          <AvatarFallback name={name || t(k.global_text_contactUnknown)} size={size} type={type} />
        )}
      </span>
      {hasBadge && (
        <Tooltip
          content={getPresenceStatusLabel(status)}
          disabled={!tooltip}
          padding={{ left: 8 }}
          usePortal
          className={styles.badge}
          style={{ width: badgePixelSizes[size], height: badgePixelSizes[size] }}
        >
          <PresenceStatusIcon status={status} className={styles.glyph} />
        </Tooltip>
      )}
    </span>
  );
});
