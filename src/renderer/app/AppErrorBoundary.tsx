/*
 * Catches what its descendants throw while rendering and puts an error page in their place. The
 * throw first sets the flag that decides what render returns; once the page stands, the crash is
 * logged and the component stack is added to the state, which draws the page a second time.
 * Nothing sets the flag back, so the children stay away until the boundary is mounted anew.
 */
import { Component, type ErrorInfo, type ReactNode } from 'react';
import { hideStartupSpinner } from '@/renderer/core/hideStartupSpinner';
import { appLogger } from '@/renderer/core/logging';
import { isDesktopApp, isWindows } from '@/renderer/core/platform';
import { ErrorFallbackPage, TitleBar } from '@/renderer/ui';
import styles from './AppErrorBoundary.module.css';

type State = { error?: unknown; errorInfo?: ErrorInfo; hasError: boolean };

type AppErrorBoundaryProps = {
  children: ReactNode;
  /** What stays within reach beside the error page. */
  footer?: ReactNode;
};

/** Shows the error page in place of a crashed front end. */
export class AppErrorBoundary extends Component<AppErrorBoundaryProps, State> {
  override state: State = { hasError: false };

  static getDerivedStateFromError = (error: unknown): State => ({ hasError: true, error });

  override componentDidCatch(error: unknown, errorInfo: ErrorInfo) {
    appLogger.error('The app crashed', error, { componentStack: errorInfo.componentStack });
    this.setState({ errorInfo });
    // The crash may have come before any screen could hide the spinner.
    hideStartupSpinner();
  }

  override render() {
    const { hasError, error, errorInfo } = this.state;
    if (!hasError) return this.props.children;
    return (
      <div className={styles.page}>
        {isDesktopApp() && isWindows() && <TitleBar windowType="error" />}
        <ErrorFallbackPage error={error} errorInfo={errorInfo} />
        {this.props.footer}
      </div>
    );
  }
}
