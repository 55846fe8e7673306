/*
 * Reports why the omnibar was closed; closing it is left to the caller.
 */
import { type AnalyticsEvents, amplitudeTrack } from '@/renderer/core/analytics';

type ClosedBy = AnalyticsEvents['Omnibar Closed']['closed_by'];

export const trackOmnibarClosed = (closedBy: ClosedBy) =>
  amplitudeTrack({ name: 'Omnibar Closed', properties: { closed_by: closedBy } });
