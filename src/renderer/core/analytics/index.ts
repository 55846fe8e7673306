export {
  amplitudeTrack,
  amplitudeTrackWithUpdatedUserProps,
  amplitudeUpdateUserProperty,
  identifyAnalyticsUser,
} from './amplitude';
export type { AnalyticsEvent, AnalyticsEvents } from './analyticsEvents';
