import { Component, type ErrorInfo, type ReactNode } from 'react';
import { hideStartupSpinner } from '@/renderer/core/hideStartupSpinner';
import { appLogger } from '@/renderer/core/logging';
import { isDesktopApp, isWindows } from '@/renderer/core/platform';
import { ErrorFallbackPage, TitleBar } from '@/renderer/ui';
import styles from './AppErrorBoundary.module.css';

type State = { error?: unknown; errorInfo?: ErrorInfo; hasError: boolean };

/** The last resort when the whole front end crashes. */
export class AppErrorBoundary extends Component<{ children: ReactNode }, State> {
  override state: State = { hasError: false };

  static getDerivedStateFromError = (error: unknown): State => ({ hasError: true, error });

  override componentDidCatch(error: unknown, errorInfo: ErrorInfo) {
    appLogger.error('The app crashed', error, { componentStack: errorInfo.componentStack });
    this.setState({ errorInfo });
    hideStartupSpinner();
  }

  override render() {
    const { hasError, error, errorInfo } = this.state;
    if (!hasError) return this.props.children;
    return (
      <div className={styles.page}>
        {isDesktopApp() && isWindows() && <TitleBar windowType="error" />}
        <ErrorFallbackPage error={error} errorInfo={errorInfo} />
      </div>
    );
  }
}
