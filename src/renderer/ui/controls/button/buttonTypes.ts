/**
 * Names the looks and sizes of buttons, each usable both as a value and as a type.
 */
export const ButtonType = { PRIMARY: 'primary', DEFAULT: 'default', QUIET: 'quiet' } as const;
export type ButtonType = (typeof ButtonType)[keyof typeof ButtonType];

export const ButtonSize = { MICRO: 'micro', SMALL: 'small', MEDIUM: 'medium', LARGE: 'large' } as const;
export type ButtonSize = (typeof ButtonSize)[keyof typeof ButtonSize];
