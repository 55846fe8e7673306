export {
  DAY_MS,
  dayIndex,
  dayLabel,
  formatDateTimeLabel,
  formatFileTimestamp,
  formatInboxDateLabel,
  formatLongDate,
  formatTimeOfDay,
} from './dateFormats';
export { formatDuration, getInboxEventDuration } from './formatDuration';
