import { type Channel, isContactCenterChannel, planHasGrant, useCurrentUser } from '@/renderer/store';

/** Whether one of the channels is a contact center, and the user's plan has the statistics of those. */
export function useHasContactCenterAnalytics(channels: readonly Channel[]): boolean {
  const plan = useCurrentUser().getPlan();
  return planHasGrant(plan, 'CONTACT_CENTER_ANALYTICS') && channels.some(isContactCenterChannel);
}
