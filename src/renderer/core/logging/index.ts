export { addLogSink, createLogger, type Logger, setLogMetadata } from './createLogger';
export { exportLogFile } from './exportLogFile';
export {
  aiLogger,
  apiLogger,
  appLogger,
  audioLogger,
  callLogger,
  callLogLogger,
  contactsLogger,
  createCallLogger,
  createCallLogLogger,
  LOG_CATEGORIES,
  schemaLogger,
  wsLogger,
} from './loggers';
export { startLogging } from './startLogging';
