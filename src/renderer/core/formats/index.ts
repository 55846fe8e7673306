export {
  DAY_MS,
  dayIndex,
  dayLabel,
  formatDateTimeLabel,
  formatFileTimestamp,
  formatInboxDateLabel,
  formatTimeOfDay,
} from './dateFormats';
export { formatDuration, getInboxEventDuration } from './formatDuration';
