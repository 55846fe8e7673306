import { createLogRecord, type LogAppMetadata, type LogLevel, type LogRecord } from '@/shared';
import { localStore } from '@/shared/localStore';

type LogArguments = [message: unknown, ...data: unknown[]];

export type Logger = Record<LogLevel, (...args: LogArguments) => void> & {
  /** A logger that adds the record to every line. */
  withContext: (context: Record<string, unknown>) => Logger;
};

type LogSink = (record: LogRecord) => void;

const sinks = new Set<LogSink>();
const metadata: LogAppMetadata = {};

export function addLogSink(sink: LogSink) {
  sinks.add(sink);
  return () => sinks.delete(sink);
}

/** Names the app and its user on every line from now on; `undefined` takes a field off. */
export const setLogMetadata = (changes: LogAppMetadata) => {
  Object.assign(metadata, changes);
};

export function createLogger(tag: string, context: Record<string, unknown> = {}): Logger {
  const write =
    (level: LogLevel) =>
    (...args: LogArguments) => {
      if (isEchoed(tag)) console[level](`[${tag}]`, ...args);
      const record = createLogRecord({
        process: 'renderer',
        tag,
        level,
        args,
        context,
        app: { ...metadata },
      });
      for (const sink of sinks) sink(record);
    };
  return {
    log: write('log'),
    table: write('table'),
    info: write('info'),
    warn: write('warn'),
    error: write('error'),
    debug: write('debug'),
    withContext: (more) => createLogger(tag, { ...context, ...more }),
  };
}

/** The local-storage key `debug` lists the categories that are shown on the console; `*` stands for all. */
const echoedTags = new Set(localStore.getItem('debug')?.split(/[\s,]+/));
const isEchoed = (tag: string) => echoedTags.has(tag) || echoedTags.has('*');
