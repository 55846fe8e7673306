export type Ringtone = { id: string; name: string; src: string };

// The address of the chosen one is saved with the user's settings, so these files keep their names.
const ringtone = (id: string, name: string, file: string): Ringtone => ({
  id,
  name,
  src: `./audio/ringtones/${file}.mp3`,
});

export const RINGTONES: readonly Ringtone[] = [
  ringtone('r1', 'Cosmic', 'cosmic'),
  ringtone('r2', 'Magic', 'magic'),
  ringtone('r3', 'Atmospheric', 'atmospheric'),
  ringtone('r4', 'Basic', 'basic'),
  ringtone('r5', 'Classic', 'classic'),
  ringtone('r6', 'Organic', 'organic'),
  ringtone('r7', '8-bit', '8-bit'),
  ringtone('r8', 'Classic 2', 'classic-2'),
];

const DEFAULT_RINGTONE = RINGTONES[0]!;
export const DEFAULT_RINGTONE_URL = DEFAULT_RINGTONE.src;

/** A ringtone saved by an older version may be gone; its user must hear the call all the same. */
export const resolveRingtone = (savedSrc: string): Ringtone =>
  RINGTONES.find(({ src }) => src === savedSrc) ?? DEFAULT_RINGTONE;
