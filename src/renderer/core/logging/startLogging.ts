/*
 * Sets the metadata first, so that the first stored line already names the app, then adds the
 * sinks and the global listeners. Call it once per page or worker, since each call adds further
 * listeners.
 */
import { getBuildSettings } from '@/renderer/data';
import { getAppVersion } from '../platform/environment';
import { addLogSink, setLogMetadata } from './createLogger';
import { appLogger } from './loggers';
import { flushLogStore, storeLogRecord } from './logStore';

/** Connects the loggers of a page or worker with the log store, the desktop shell and, when it is set up, telemetry. */
export function startLogging() {
  const { VITE_COMMIT_SHA, VITE_FARO_URL } = getBuildSettings();
  const shell = globalThis.desktopBridge;
  setLogMetadata({
    appVersion: getAppVersion(),
    commitSha: VITE_COMMIT_SHA,
    sessionStartId: shell?.getSessionStartId?.() ?? crypto.randomUUID(),
  });
  addLogSink(storeLogRecord);
  if (shell) addLogSink((record) => shell.writeLogRecord?.(record));
  if (VITE_FARO_URL) startTelemetry(VITE_FARO_URL);
  globalThis.addEventListener('error', ({ error, message }) =>
    appLogger.error('Uncaught error', error ?? message),
  );
  globalThis.addEventListener('unhandledrejection', ({ reason }) =>
    appLogger.error('Unhandled rejection', reason),
  );
  // Lines wait up to a second for their batch, so writing starts at once when the page goes away.
  globalThis.addEventListener('pagehide', () => void flushLogStore());
}

function startTelemetry(url: string) {
  // Loaded on demand; lines logged before it arrives don't reach telemetry.
  import('./telemetry').then(
    ({ createTelemetrySink }) => {
      const report = createTelemetrySink(url);
      addLogSink(report);
      // The shell's records skip the sinks, which would store them here and send them back to the
      // shell.
      globalThis.desktopBridge?.onShellLogRecord?.(report);
    },
    (error) => appLogger.warn('Could not load telemetry', error),
  );
}
