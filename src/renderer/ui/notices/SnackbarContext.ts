import { createContext, type ReactNode, use } from 'react';
import type { NotificationTone } from './NotificationTone';

export type SnackbarId = string | number;

interface SnackbarOptions {
  /** Defaults to 6000; an infinite duration keeps the snackbar until it is closed. */
  duration?: number;
  renderActions?: (id: SnackbarId) => ReactNode;
  customIcon?: ReactNode;
}

export interface SnackbarContextValue {
  showSnackbar: (message: ReactNode, tone: NotificationTone, options?: SnackbarOptions) => SnackbarId;
  /** Without an id, all of them. */
  closeSnackbar: (id?: SnackbarId) => void;
}

/** Outside a provider nothing is shown. */
export const SnackbarContext = createContext<SnackbarContextValue>({
  showSnackbar: () => '',
  closeSnackbar: () => {},
});

export const useSnackbar = () => use(SnackbarContext);
