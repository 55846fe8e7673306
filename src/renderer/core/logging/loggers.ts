/*
 * Creates the loggers once, when the module loads, for the whole app to share. They look up sinks
 * and metadata with each line, so sinks added later get their lines too.
 */
import { createLogger } from './createLogger';

/**
 * The `debug` key must list the tag, not the property: `call-log`, not `callLog`.
 */
const LOG_CATEGORIES = {
  app: createLogger('app'),
  api: createLogger('api'),
  contacts: createLogger('contacts'),
  callLog: createLogger('call-log'),
  call: createLogger('call'),
  ws: createLogger('ws'),
  audio: createLogger('audio'),
  zod: createLogger('zod'),
};

export const appLogger = LOG_CATEGORIES.app;
export const apiLogger = LOG_CATEGORIES.api;
export const contactsLogger = LOG_CATEGORIES.contacts;
export const callLogLogger = LOG_CATEGORIES.callLog;
export const callLogger = LOG_CATEGORIES.call;
export const wsLogger = LOG_CATEGORIES.ws;
export const audioLogger = LOG_CATEGORIES.audio;
/** Takes the documents and answers that break their schema. */
export const schemaLogger = LOG_CATEGORIES.zod;

export const createCallLogger = (context: { callId: string; sessionId: string }) =>
  callLogger.withContext(context);
