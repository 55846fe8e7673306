/*
 * Flattens a report, its user and what the platform tells about itself into the one object that
 * `sendFeedbackReport` posts. The platform is asked on each call, so nothing here is cached.
 */
import { PlatformBridge } from '@/renderer/core/platform';
import type { CurrentUser } from '@/renderer/store';

/**
 * A system without an entry here gives an undefined `os` in the payload, not an error.
 */
const OS_NAMES: Record<string, string> = { win32: 'Windows', linux: 'Linux', darwin: 'MacOS' };

export interface FeedbackReport {
  text: string;
  subject: string;
  imageUrls: string[];
  logfileUrl?: string;
}

/** The problem report as the gateway takes it. */
export function buildFeedbackPayload(report: FeedbackReport, user: CurrentUser, isZelPBX: boolean) {
  const browser = PlatformBridge.browser();
  return {
    appVersion: PlatformBridge.version() || 'unknown',
    browser: browser && `${browser.browser} ${browser.version}`,
    description: report.text,
    email: user.email,
    imageUrls: report.imageUrls,
    logfileUrl: report.logfileUrl,
    name: `${user.firstName} ${user.lastName}`,
    isZelPBX,
    os: OS_NAMES[PlatformBridge.os()],
    plan: user.getPlan().id,
    product: user.product,
    subject: report.subject,
    platform: PlatformBridge.platform() === 'desktop' ? 'Desktop' : 'Web',
  };
}
