/*
 * Decides whether the user is offered the test pool and opens its sign-up page in the browser.
 */
import { amplitudeTrack } from '@/renderer/core/analytics';
import { getWebAddress } from '@/renderer/core/paths';
import { PlatformBridge } from '@/renderer/core/platform';
import { useFeatureFlags } from '@/renderer/store';

const TEST_POOL_SIGNUP_END = Date.parse('2025-11-07T00:00:00Z');

/**
 * The clock is read on rendering, with no timer, so an offer on screen outlasts the end until the
 * next render.
 */
export const useCanJoinTestPool = (): boolean =>
  !!useFeatureFlags().isTestPoolCandidate && Date.now() <= TEST_POOL_SIGNUP_END;

export function joinTestPool(): void {
  amplitudeTrack({ name: 'Join Test Pool Button Clicked' });
  PlatformBridge.openInBrowser(getWebAddress('testPoolSignUp'));
}
