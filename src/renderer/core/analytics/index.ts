export {
  amplitudeTrack,
  amplitudeTrackWithUpdatedUserProps,
  amplitudeUpdateUserProperty,
  identifyAnalyticsUser,
} from './amplitude';
export type { AnalyticsEvents } from './analyticsEvents';
