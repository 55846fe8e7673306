export { type Logger, setLogMetadata } from './createLogger';
export {
  apiLogger,
  appLogger,
  audioLogger,
  callLogger,
  callLogLogger,
  contactsLogger,
  createCallLogger,
  schemaLogger,
  wsLogger,
} from './loggers';
export { startLogging } from './startLogging';
