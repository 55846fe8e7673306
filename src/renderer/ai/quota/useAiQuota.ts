/*
 * Picks the quota for call boosts from the user's plan and turns it into props for the banner. Its
 * upsell callback tracks where the upgrade started, then opens the booking page in the browser.
 */
import { type AnalyticsEvents, amplitudeTrack } from '@/renderer/core/analytics';
import { PlatformBridge } from '@/renderer/core/platform';
import { getAppBaseUrl } from '@/renderer/data';
import { type CurrentUser, useCurrentUser } from '@/renderer/store';

export const openBookingPage = () => PlatformBridge.openInBrowser(`${getAppBaseUrl()}/book-app`);

/**
 * A plan without any quotas gives `undefined`, just like one whose quotas are of other kinds.
 */
export const findAiQuota = (user: CurrentUser) =>
  user.getPlan().quotas?.find(({ grant }) => grant === 'CALL_BOOSTS');

/** The props of `AiQuotaBanner`, or nothing when the user's plan has no such quota. */
export function useAiQuota(source: AnalyticsEvents['App Upgrade Started']['app_upgrade_source']) {
  const user = useCurrentUser();
  const quota = findAiQuota(user);
  if (!quota) return undefined;
  return {
    total: quota.limit,
    used: user.usedQuotas?.CALL_BOOSTS ?? 0,
    locale: user.getLocale(),
    onUpsell() {
      amplitudeTrack({ name: 'App Upgrade Started', properties: { app_upgrade_source: source } });
      openBookingPage();
    },
  };
}
