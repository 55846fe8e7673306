/*
 * Shows avatars by size, type and presence status, first alone and then inside profile blocks. The
 * lists below drive the rows, so a new specimen usually means a new list entry.
 */
import {
  Avatar,
  type AvatarSize,
  type AvatarType,
  avatarPixelSizes,
  PresenceStatusLabel,
  ProfileBlock,
} from '@/renderer/ui';
import { Half, Line, Section } from '../Section';
import portrait from './portrait.svg';

/**
 * Taken from the pixel size map, so a size added there appears here by itself. Object.keys returns
 * plain strings, hence the cast.
 */
const sizes = Object.keys(avatarPixelSizes) as AvatarSize[];
const types: AvatarType[] = [
  'contact',
  'number',
  'unknown',
  'anonymous',
  'organization',
  'invalid_favorite',
  'aiAgent',
];
const statuses = [
  'ONLINE',
  'IN_CALL',
  'RINGING',
  'DND',
  'FOLLOW_UP',
  'PERSONALLY_NOT_AVAILABLE',
  'OFFLINE',
  'ONLINE_MOBILE_ONLY',
];

/**
 * In the status list, even positions get the portrait and odd ones none: ONLINE at 0 has a
 * picture, IN_CALL at 1 has not. Only position 0 carries a note. The picture path that leads
 * nowhere shows an avatar whose image fails to load.
 */
export const AvatarSection = () => (
  <Section title="Avatars and presence">
    <Line>
      {sizes.map((size) => (
        <Avatar key={size} type="contact" size={size} src={portrait} />
      ))}
      {sizes.map((size) => (
        <Avatar key={size} type="contact" size={size} name="Benjamin Großkreutz" />
      ))}
    </Line>
    <Line>
      {types.map((type) => (
        <Avatar key={type} type={type} name="Jonas Feldkamp" />
      ))}
      <Avatar type="contact" name="Jonas Feldkamp" emphasized />
      <Avatar type="contact" src="/no-such-picture.png" name="Broken Picture" />
    </Line>
    <Half>
      {statuses.map((status, index) => (
        <ProfileBlock
          key={status}
          title="Aylin Demirel"
          subTitle={<PresenceStatusLabel status={status} />}
          avatar={{ type: 'contact', status, src: index % 2 ? undefined : portrait }}
          statusNote={index === 0 ? 'Back at two' : undefined}
        />
      ))}
      <ProfileBlock
        direction="vertical"
        size="large"
        title="Marlene Voss"
        subTitle="Voss & Tal Architekten"
        avatar={{ type: 'contact', size: 'large', src: portrait }}
        statusNote="On the building site until noon"
      />
    </Half>
  </Section>
);
