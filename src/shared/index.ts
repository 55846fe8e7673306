export type { LogAppMetadata, LogContext, LogLevel, LogRecord } from './logRecord';
export { createLogRecord } from './logRecord';
