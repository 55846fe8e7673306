/*
 * Draws an SVG face from a name alone. The name becomes a 32-bit number, and each feature is
 * picked by shifting that number by its own amount and taking the remainder by the length of a
 * list. Nothing is stored or random, so changing a list's length or order, or a shift, gives
 * existing names other faces.
 */
import { isWoman } from '../demo/names';

/**
 * Hair colours belong to a skin tone, so the look has to be chosen before the hair.
 */
const LOOKS = [
  { skin: '#f6d3b8', hair: ['#d9b36b', '#a5482f', '#7a4f2c', '#8f8f95'] },
  { skin: '#f3c9a5', hair: ['#b9803f', '#4a3226', '#7a4f2c', '#d9b36b'] },
  { skin: '#e2ab80', hair: ['#2b211d', '#4a3226', '#7a4f2c'] },
  { skin: '#c08a5f', hair: ['#2b211d', '#3a2a24'] },
  { skin: '#7d5238', hair: ['#2b211d', '#1f1a18'] },
];
const CLOTHES = ['#3d5a80', '#5c7f67', '#a4555b', '#6c5b7b', '#c08552', '#46637a', '#2f4858'];
const WALLS = ['#dde7e4', '#e8e0f0', '#f1e5d8', '#dbe5f1', '#f3dfe0', '#e2ead6'];

const HAIR_BEHIND = {
  long: 'M22 46c0-24 12-34 28-34s28 10 28 34v30c-6 4-12 4-16 2H38c-4 2-10 2-16-2z',
  bob: 'M23 46c0-24 12-33 27-33s27 9 27 33v12c-5 4-11 4-15 3H38c-4 1-10 1-15-3z',
  bun: 'M50 4a11 11 0 1 1 0 22 11 11 0 0 1 0-22z',
  short: '',
};
const FRINGE = {
  long: 'M28 46c0-18 9-27 22-27s22 9 22 27c-5-9-13-14-20-16-5 7-15 12-24 16z',
  bob: 'M28 44c0-17 9-25 22-25s22 8 22 25c-9-3-16-8-19-13-6 6-14 11-25 13z',
  bun: 'M28 42c0-16 9-24 22-24s22 8 22 24c-6-8-13-11-22-11s-16 3-22 11z',
  short: 'M28 41c-2-17 9-25 22-25 14 0 24 7 22 25-3-7-6-10-10-11-9 2-18 1-25-1-5 2-7 6-9 12z',
};

/**
 * Starts at 7, and >>> 0 keeps each step an unsigned 32-bit number: "a" gives 7 * 31 + 97 = 314,
 * and "ab" gives 314 * 31 + 98 = 9832.
 */
const hash = (text: string) =>
  [...text].reduce((sum, character) => (sum * 31 + character.codePointAt(0)!) >>> 0, 7);

/** A simple face, always the same for the same name. */
export function drawPortrait(name: string): string {
  const seed = hash(name);
  // For "a" with salt 5, 314 >>> 5 is 9, and 9 % 5 picks the last of the five looks. Different
  // salts keep the features from all following the same bits.
  const choose = <T>(items: readonly T[], salt: number) => items[(seed >>> salt) % items.length]!;
  const firstName = name.split('-')[0] ?? '';
  // The name comes as in an address, "lena-brandt", and is looked up as "Lena".
  const isFemale = isWoman(firstName.charAt(0).toUpperCase() + firstName.slice(1));
  const style = isFemale ? choose(['long', 'bob', 'bun'] as const, 3) : 'short';
  const look = choose(LOOKS, 5);
  const hair = choose(look.hair, 8);
  // One in three of the entries is true, and the style for a woman rules a beard out.
  const beard = !isFemale && choose([true, false, false], 11);
  // SVG paints in document order: the hair behind comes before the body and the head, the beard
  // and the fringe after them, and the eyes and mouth last. Moving a line changes what covers
  // what.
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100">
<rect width="100" height="100" fill="${choose(WALLS, 13)}"/>
<path d="${HAIR_BEHIND[style]}" fill="${hair}"/>
<path d="M10 100c2-20 18-26 40-26s38 6 40 26z" fill="${choose(CLOTHES, 16)}"/>
<path d="M41 62h18v14c0 6-18 6-18 0z" fill="${look.skin}"/>
<ellipse cx="50" cy="46" rx="20" ry="25" fill="${look.skin}"/>
${beard ? `<path d="M30 48c0 18 8 24 20 24s20-6 20-24c-1 7-4 9-8 8-6-3-18-3-24 0-4 1-7-1-8-8z" fill="${hair}"/>` : ''}
<path d="${FRINGE[style]}" fill="${hair}"/>
<g fill="#2b211d"><circle cx="42" cy="46" r="2"/><circle cx="58" cy="46" r="2"/></g>
<path d="M43 59c4 4 10 4 14 0" fill="none" stroke="${beard ? '#f6d3b8' : '#8a3f3a'}" stroke-width="2" stroke-linecap="round"/>
</svg>`;
}
