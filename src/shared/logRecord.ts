import { redactText, toSafeValue } from './redaction';

export type LogLevel = 'log' | 'table' | 'info' | 'warn' | 'error' | 'debug';

/** The ids that join the lines of one call, transfer or inbox event. */
type LogContext = { callId?: string; sessionId?: string; transferId?: string; inboxId?: string };

export type LogAppMetadata = {
  appVersion?: string;
  commitSha?: string;
  sessionStartId?: string;
  userId?: string;
  accountId?: string;
  webuserId?: string;
};

/** One line of the log, the same for the desktop shell and the pages. */
export type LogRecord = LogContext & {
  timestamp: string;
  level: LogLevel;
  process: 'main' | 'renderer';
  tag: string;
  msg: string;
  error?: { name: string; message: string; stack?: string };
  app?: LogAppMetadata;
  data?: unknown[];
};

type LogLine = Pick<LogRecord, 'process' | 'tag' | 'level'> & {
  args: unknown[];
  context?: Record<string, unknown>;
  app?: LogAppMetadata;
};

const CONTEXT_IDS = ['callId', 'sessionId', 'transferId', 'inboxId'] as const;

/** Secrets are taken out here, so that no store, file or telemetry ever sees them. */
export function createLogRecord({ process, tag, level, args, context = {}, app }: LogLine): LogRecord {
  const record: LogRecord = { timestamp: new Date().toISOString(), level, process, tag, msg: '' };
  const { ids, rest } = splitContext(context);
  const data: unknown[] = rest ? [toSafeValue(rest)] : [];
  args.forEach((arg, index) => {
    if (index === 0 && typeof arg === 'string') record.msg = redactText(arg);
    else if (arg instanceof Error && !record.error) record.error = toSafeError(arg);
    else if (arg !== undefined) data.push(toSafeValue(arg));
  });
  record.msg ||= record.error?.message ?? '';
  if (app) record.app = app;
  if (data.length > 0) record.data = data;
  return Object.assign(record, ids);
}

function splitContext(context: Record<string, unknown>) {
  const ids: LogContext = {};
  const rest: Record<string, unknown> = {};
  for (const [key, value] of Object.entries(context)) {
    const id = CONTEXT_IDS.find((name) => name === key);
    if (id && typeof value === 'string') ids[id] = value;
    else if (value !== undefined) rest[key] = value;
  }
  return { ids, rest: Object.keys(rest).length > 0 ? rest : undefined };
}

const toSafeError = ({ name, message, stack }: Error) => ({
  name,
  message: redactText(message),
  ...(stack && { stack: redactText(stack) }),
});
