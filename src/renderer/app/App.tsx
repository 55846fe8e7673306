import { HashRouter } from 'react-router';
import { SnackbarProvider, ThemeProvider, ToastProvider } from '@/renderer/ui';
import { AppErrorBoundary } from './AppErrorBoundary';
import { AppRoutes } from './AppRoutes';

export function App() {
  return (
    <ThemeProvider>
      <AppErrorBoundary>
        {/* During a transition the old route still renders, and its redirects would undo the navigation. */}
        <HashRouter useTransitions={false}>
          <SnackbarProvider offset={SNACKBAR_OFFSET} gap={8}>
            <ToastProvider>
              <AppRoutes />
            </ToastProvider>
          </SnackbarProvider>
        </HashRouter>
      </AppErrorBoundary>
    </ThemeProvider>
  );
}

/** Below the title bar, in line with the page's edge. */
const SNACKBAR_OFFSET = { top: 'calc(var(--zel-size-titlebar) + 20px)', right: '24px' };
