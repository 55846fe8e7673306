/**
 * Lists the tones a notice can take, as constants and as the union type of their values.
 */
export const NotificationTone = {
  SUCCESS: 'SUCCESS',
  INFO: 'INFO',
  WARNING: 'WARNING',
  CRITICAL: 'CRITICAL',
  BRAND: 'BRAND',
} as const;
export type NotificationTone = (typeof NotificationTone)[keyof typeof NotificationTone];
