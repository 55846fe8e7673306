export { ChangelogButton } from './changelog/ChangelogButton';
export { useFeatureAnnouncements } from './changelog/useFeatureAnnouncements';
export { buildConfirmDialogRequest } from './dialogs/buildConfirmDialogRequest';
export { ConfirmDialog } from './dialogs/ConfirmDialog';
export { DialogRoutes } from './dialogs/DialogRoutes';
export { type DialogCloseReason, DialogShell, type DialogShellProps } from './dialogs/DialogShell';
export {
  buildDialogPath,
  DIALOG_PATH_PATTERN,
  getDialogPathPart,
  withOpenDialogPath,
} from './dialogs/dialogPaths';
export { type DialogViewProps, dialogViews } from './dialogs/dialogViews';
export { useDialogTitleId } from './dialogs/useDialogTitleId';
export { ErrorBoundary } from './errors/ErrorBoundary';
export { ErrorFallbackPage } from './errors/ErrorFallbackPage';
export { NavigateOnMount } from './focus/NavigateOnMount';
export { useClickOutside } from './focus/useClickOutside';
export { useEscapeFocusRestore, useEscapeOriginCheck } from './focus/useEscapeFocusRestore';
export { useEscapeToCurrentNavItem } from './focus/useEscapeToCurrentNavItem';
export { Form } from './forms/Form';
export { TextArea } from './forms/TextArea';
export { EmptyState } from './hints/EmptyState';
export { FeatureHint, type FeatureHintProps } from './hints/FeatureHint';
export { dismissFeatureHint } from './hints/useFeatureHint';
export { lazyView } from './lazyView';
export { InlineBanner } from './notices/InlineBanner';
export { NotificationCard } from './notices/NotificationCard';
export { NotificationTone } from './notices/NotificationTone';
export {
  SnackbarContext,
  type SnackbarId,
  type SnackbarOptions,
  useSnackbar,
} from './notices/SnackbarContext';
export { SnackbarProvider } from './notices/SnackbarProvider';
export { ToastContext, type ToastRequest } from './notices/ToastContext';
export { ToastProvider } from './notices/ToastProvider';
export { disableHotkeyScope, enableHotkeyScope, HotkeyScope } from './shortcuts/HotkeyScope';
export { layoutKeyLabel, useKeyboardLayoutMap } from './shortcuts/keyboardLayout';
export { ShortcutHint } from './shortcuts/ShortcutHint';
export { ShortcutKeyChip } from './shortcuts/ShortcutKeyChip';
export { useHotkey } from './shortcuts/useHotkey';
export { useShortcut } from './shortcuts/useShortcut';
export { DetailPageLayout } from './slideover/DetailPageLayout';
export { SlideOverHeader } from './slideover/SlideOverHeader';
export { SlideOverLayout } from './slideover/SlideOverLayout';
export { SlideOverRouter } from './slideover/SlideOverRouter';
export { SlideOverSection } from './slideover/SlideOverSection';
export { SLIDE_OVER_TITLE_ID } from './slideover/slideOverTitle';
export { slideOverViews } from './slideover/slideOverViews';
export { CountdownStore } from './timing/CountdownStore';
export { useCountdown, useCountdownSnapshot } from './timing/useCountdown';
export { useNow } from './timing/useNow';
export { useTimeout } from './timing/useTimeout';
export { TitleBar, type TitleBarProps } from './titleBar/TitleBar';
export { Wordmark } from './titleBar/Wordmark';
