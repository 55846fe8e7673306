/*
 * Catches what its children throw while rendering, reports it, and shows something else in their
 * place. React first calls the static handler, which switches the state so that the next render
 * picks a replacement, and then `componentDidCatch`, which logs, adds the component stack to the
 * state, shows a snackbar and tells the owner. The replacement is the owner's `fallback` if given,
 * else a view with a retry for a `ViewLoadError`, else the error page.
 */
import { Component, type ErrorInfo, type ReactNode } from 'react';
import { k, t } from '@/i18n';
import { appLogger } from '@/renderer/core/logging';
import { NotificationTone } from '../notices/NotificationTone';
import { SnackbarContext } from '../notices/SnackbarContext';
import { ErrorFallbackPage } from './ErrorFallbackPage';
import { MissingView } from './MissingView';
import { ViewLoadError } from './ViewLoadError';

type ErrorBoundaryProps = {
  children: ReactNode;
  /** Shown in place of the crashed children; null shows nothing. Without it, the error page is shown. */
  fallback?: ReactNode;
  onError?: () => void;
};

interface ErrorBoundaryState {
  hasError: boolean;
  error?: unknown;
  errorInfo?: ErrorInfo;
}

/** Keeps a crash of one route or dialog from taking down the whole app. */
export class ErrorBoundary extends Component<ErrorBoundaryProps, ErrorBoundaryState> {
  static override contextType = SnackbarContext;
  declare context: React.ContextType<typeof SnackbarContext>;

  static getDerivedStateFromError = (error: unknown): ErrorBoundaryState => ({ hasError: true, error });

  override state: ErrorBoundaryState = { hasError: false };

  override componentDidCatch(error: unknown, errorInfo: ErrorInfo) {
    appLogger.error('A part of the app crashed', error, { componentStack: errorInfo.componentStack });
    // The replacement has been rendered once by now; this second render brings it the component
    // stack.
    this.setState({ errorInfo });
    const text = error instanceof ViewLoadError ? error.advice : t(k.global_notification_genericError);
    this.context.showSnackbar(text, NotificationTone.CRITICAL);
    this.props.onError?.();
  }

  override render() {
    const { hasError, error, errorInfo } = this.state;
    if (!hasError) return this.props.children;
    // Compared with undefined, because null is a valid fallback that shows nothing.
    if (this.props.fallback !== undefined) return this.props.fallback;
    if (error instanceof ViewLoadError) {
      // Clearing the flag renders the children again; if they throw again, the whole sequence
      // repeats with a new error.
      return <MissingView error={error} onRetry={() => this.setState({ hasError: false })} />;
    }
    return <ErrorFallbackPage error={error} errorInfo={errorInfo} />;
  }
}
