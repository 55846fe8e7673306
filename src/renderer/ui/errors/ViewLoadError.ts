import { k, t } from '@/i18n';

/** A view's script couldn't be loaded: offline, or after an update of the server that took it away. */
export class ViewLoadError extends Error {
  constructor(cause: unknown) {
    super(cause instanceof Error ? cause.message : String(cause), { cause });
  }

  readonly advice = navigator.onLine
    ? t(k.global_notification_errorTryAgainLater)
    : t(k.global_notification_errorOffline);
}
