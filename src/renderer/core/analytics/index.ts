export {
  type AnalyticsEvent,
  amplitudeTrack,
  amplitudeTrackWithUpdatedUserProps,
  amplitudeUpdateUserProperty,
  identifyAnalyticsUser,
  resetAnalyticsUser,
} from './amplitude';
