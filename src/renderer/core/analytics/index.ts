export {
  type AnalyticsEvent,
  amplitudeTrack,
  amplitudeTrackWithUpdatedUserProps,
  amplitudeUpdateUserProperty,
  identifyAnalyticsUser,
} from './amplitude';
