export type { LogAppMetadata, LogLevel, LogRecord } from './logRecord';
export { createLogRecord } from './logRecord';
export { selectOwnLogLines } from './ownLogLines';
