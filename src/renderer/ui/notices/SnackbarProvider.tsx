import clsx from 'clsx';
import {
  type KeyboardEvent,
  type ReactNode,
  useEffect,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { Toaster, type ToasterProps, toast, useSonner } from 'sonner';
import { k, t } from '@/i18n';
import { useTheme } from '../controls/theme/ThemeContext';
import { findStart } from '../focus/findStart';
import { Snackbar } from './Snackbar';
import { SnackbarContext, type SnackbarContextValue, type SnackbarId } from './SnackbarContext';
import styles from './SnackbarProvider.module.css';

const DEFAULT_DURATION_MS = 6000;
const NO_HOTKEY: string[] = [];

type SnackbarProviderProps = {
  position?: ToasterProps['position'];
  /** CSS lengths. */
  offset?: { top: string; right: string };
  gap?: number;
  children: ReactNode;
};

export function SnackbarProvider({ position = 'top-right', offset, gap, children }: SnackbarProviderProps) {
  const theme = useTheme();
  const currentTheme = useRef(theme);
  useLayoutEffect(() => {
    currentTheme.current = theme;
  }, [theme]);

  // The same for good: almost everything uses it, and would be drawn again with each change.
  const snackbars = useMemo(
    (): SnackbarContextValue => ({
      showSnackbar(message, tone, { duration = DEFAULT_DURATION_MS, renderActions, customIcon } = {}) {
        const render = (id: SnackbarId) => (
          <Snackbar
            theme={currentTheme.current}
            tone={tone}
            message={message}
            handleClose={() => toast.dismiss(id)}
            actions={renderActions?.(id)}
            customIcon={customIcon}
          />
        );
        const id = toast.custom(render, { duration, className: styles.notice });
        // The stack holds its timers while the pointer rests on it.
        if (Number.isFinite(duration)) setTimeout(() => toast.dismiss(id), 2 * duration);
        return id;
      },
      closeSnackbar: (id) => {
        toast.dismiss(id);
      },
    }),
    [],
  );

  return (
    <SnackbarContext value={snackbars}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the notices inside are what is used. */}
      <div onKeyDown={leaveOnEscape}>
        <Toaster
          className={clsx(styles.stack, useIsAside() && styles.aside)}
          expand={useHasFocus()}
          position={position}
          offset={offset}
          mobileOffset={offset}
          gap={gap}
          duration={DEFAULT_DURATION_MS}
          visibleToasts={Number.POSITIVE_INFINITY}
          hotkey={NO_HOTKEY}
          customAriaLabel={t(k.settingsPreferences_section_notifications_heading)}
        />
      </div>
      {children}
    </SnackbarContext>
  );
}

/** The stack gives the focus back to where it came from. The same key would also close the dialog there. */
function leaveOnEscape(event: KeyboardEvent) {
  if (event.key !== 'Escape') return;
  event.stopPropagation();
  (event.target as HTMLElement).blur();
}

/** The stack covers all but its front notice, and the focus may be in another. */
function useHasFocus(): boolean {
  const [hasFocus, setHasFocus] = useState(false);
  useEffect(() => {
    const follow = ({ type, target }: FocusEvent) =>
      setHasFocus(type === 'focusin' && (target as Element).closest('[data-sonner-toaster]') !== null);
    document.addEventListener('focusin', follow);
    document.addEventListener('focusout', follow);
    return () => {
      document.removeEventListener('focusin', follow);
      document.removeEventListener('focusout', follow);
    };
  }, []);
  return hasFocus;
}

/** In a small window the stack steps to the left when it lies on what has the focus, such as the note being written. */
function useIsAside(): boolean {
  const { toasts } = useSonner();
  const [isAside, setIsAside] = useState(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: what has the focus may also lie below the next notice.
  useEffect(() => {
    const giveWay = () => {
      const front = document.querySelector<HTMLElement>('[data-sonner-toast]');
      const stack = front?.parentElement;
      const focused = document.activeElement;
      if (!stack) return setIsAside(false);
      if (!focused?.matches(':focus-visible') || stack.contains(focused)) return;
      const { left, right, top } = stack.getBoundingClientRect();
      const { y, height } = focused.getBoundingClientRect();
      const start = findStart(focused);
      const isHidden = start > left && start < right && y < top + front.offsetHeight && y + height > top;
      if (isHidden) setIsAside(start > window.innerWidth / 2);
    };
    // The browser scrolls to what takes the focus only after that.
    const giveWaySoon = () => void setTimeout(giveWay);
    giveWaySoon();
    document.addEventListener('focusin', giveWaySoon);
    return () => document.removeEventListener('focusin', giveWaySoon);
  }, [toasts]);
  return isAside;
}
