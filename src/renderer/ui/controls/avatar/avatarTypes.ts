/**
 * Gives the edge length in pixels for each avatar size, and lists the avatar types.
 */
export const avatarPixelSizes = {
  large: 44,
  medium: 36,
  small: 32,
  xsmall: 28,
  xxsmall: 20,
  aismall: 16,
} as const;
export type AvatarSize = keyof typeof avatarPixelSizes;

export type AvatarType =
  'contact' | 'number' | 'unknown' | 'anonymous' | 'organization' | 'invalid_favorite' | 'aiAgent';
