/*
 * Starts Faro and returns a log sink that masks phone numbers and passes on the tag and call ids
 * as context, but not the record's `data`.
 */
import { initializeFaro, LogLevel } from '@grafana/faro-web-sdk';
import { getBuildSettings } from '@/renderer/data';
import type { LogRecord } from '@/shared';
import { anonymizePath, anonymizeText } from './anonymizePath';

/** Sends warnings and errors only. The ready-made instrumentations stay off, since they would report whole addresses. */
export function createTelemetrySink(url: string) {
  const { VITE_APP_VERSION, VITE_COMMIT_SHA } = getBuildSettings();
  const { api } = initializeFaro({
    url,
    app: { name: 'parlona-app', version: VITE_APP_VERSION, release: VITE_COMMIT_SHA },
    instrumentations: [],
    isolate: true,
    // Puts the masked route in place of the page's address: `#/main/contacts/number/+494012345`
    // becomes `/main/contacts/number/:id`.
    beforeSend: (item) => {
      if (item.meta.page?.url) item.meta.page = { url: anonymizePath(location.hash) };
      return item;
    },
  });
  return ({ level, tag, msg, error, callId, sessionId }: LogRecord) => {
    if (level !== 'warn' && level !== 'error') return;
    const context = { tag, ...(callId && { callId }), ...(sessionId && { sessionId }) };
    // The error's message is added only if it differs from `msg`, or it would appear twice.
    api.pushLog([anonymizeText(error && error.message !== msg ? `${msg} ${error.message}` : msg)], {
      level: level === 'warn' ? LogLevel.WARN : LogLevel.ERROR,
      context,
    });
  };
}
