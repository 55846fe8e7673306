/**
 * Builds a lookup from names such as avatarColor3_2_background to CSS variables. Seven groups of
 * four shades with two parts each make 56 entries, and the remaining count adds two.
 */
type Pair = `${1 | 2 | 3 | 4 | 5 | 6 | 7}_${1 | 2 | 3 | 4}` | '_remainingCount';
type ColorKey = `avatarColor${Pair}_${'background' | 'text'}`;

const token = (part: string, pair: string) => `var(--zel-color-global-component-avatar-${part}-${pair})`;

const pairs = [1, 2, 3, 4, 5, 6, 7].flatMap((group) =>
  [1, 2, 3, 4].flatMap((shade) => [
    [`avatarColor${group}_${shade}_background`, token('background', `${group}-${shade}`)],
    [`avatarColor${group}_${shade}_text`, token('content', `${group}-${shade}`)],
  ]),
);

/**
 * Object.fromEntries loses the exact keys, so the cast must be kept in step with the pairs above.
 */
export const avatarColors = Object.fromEntries([
  ...pairs,
  ['avatarColor_remainingCount_background', token('background', 'remaining-count')],
  ['avatarColor_remainingCount_text', token('content', 'remaining-count')],
]) as Record<ColorKey, string>;
