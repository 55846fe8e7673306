/*
 * Fills the place of a missing picture, by type. An AI agent and an invalid favorite return early
 * with a plain disc around their own picture. The other types share a coloured disc, and
 * getContent chooses what stands on it: initials for a contact, an icon or nothing for the rest.
 */
import type { ReactNode } from 'react';
import { Icons } from '@/renderer/assets/icons';
import { splitNameForInitials } from '@/renderer/core/crm/contactNames';
import { AiAgentMark } from './AiAgentMark';
import styles from './AvatarFallback.module.css';
import { avatarColors } from './avatarColors';
import { type AvatarSize, type AvatarType, avatarPixelSizes } from './avatarTypes';
import { initialsOf } from './initialsOf';

type AvatarFallbackProps = { name: string; size: AvatarSize; type: AvatarType };

/** The avatar without a picture: initials or an icon on a disc. */
export function AvatarFallback({ name, size, type }: AvatarFallbackProps) {
  const pixels = avatarPixelSizes[size];
  const box = { width: pixels, height: pixels };
  if (type === 'aiAgent') {
    return (
      <span className={styles.disc} style={box}>
        <AiAgentMark />
      </span>
    );
  }
  // The icon has just two sizes: 12 for avatars up to xsmall (28 pixels), and 24 from small (32
  // pixels) up.
  if (type === 'invalid_favorite') {
    return (
      <span className={styles.disc} style={box}>
        <Icons.Warning size={pixels <= avatarPixelSizes.xsmall ? 12 : 24} />
      </span>
    );
  }
  return (
    <span
      className={styles.disc}
      data-size={size}
      style={{
        ...box,
        background: avatarColors.avatarColor1_1_background,
        color: avatarColors.avatarColor1_1_text,
      }}
    >
      {getContent(type, name, size === 'aismall' ? 12 : 16)}
    </span>
  );
}

/**
 * The icon size is 12 on the 16 pixel aismall disc and 16 on larger ones; initials ignore it.
 */
function getContent(type: AvatarType, name: string, iconSize: number): ReactNode {
  switch (type) {
    case 'contact':
      return initialsOf(splitNameForInitials(name, type));
    case 'number':
    case 'unknown':
      return <Icons.PhoneNumber size={iconSize} className={styles.icon} />;
    case 'anonymous':
      return <Icons.Anonymous size={iconSize} className={styles.icon} />;
    case 'organization':
      return <Icons.CompanyContact size={iconSize} className={styles.icon} />;
    // The two types that AvatarFallback handles itself never get here.
    default:
      return null;
  }
}
