import { createContext, use } from 'react';

export interface ToastRequest {
  message: string;
  button: { label: string; handleClick: () => void };
  onClose?: () => void;
  /** A CSS length that replaces the distance from the window's bottom edge. */
  bottom?: string;
  /** Leaves no room for a navigation bar at the bottom. */
  ignoreBottomNavigation?: boolean;
}

export const ToastContext = createContext({ showToastNotification: (_request: ToastRequest) => {} });

/** For a short message with one button. No screen uses it so far. */
export const useToast = () => use(ToastContext);
