export { useFeatureAnnouncements } from './changelog/useFeatureAnnouncements';
export * from './controls';
export { buildConfirmDialogRequest } from './dialogs/buildConfirmDialogRequest';
export { DialogRoutes } from './dialogs/DialogRoutes';
export { DialogShell } from './dialogs/DialogShell';
export { buildDialogPath, getDialogPathPart, withOpenDialogPath } from './dialogs/dialogPaths';
export { type DialogViewProps, dialogViews } from './dialogs/dialogViews';
export { useDialogTitleId } from './dialogs/useDialogTitleId';
export { useIsDialogOpen } from './dialogs/useIsDialogOpen';
export { EmbeddedView, type EmbeddedViewProps, embeddedViews } from './EmbeddedView';
export { ErrorBoundary } from './errors/ErrorBoundary';
export { ErrorFallbackPage } from './errors/ErrorFallbackPage';
export { FeatureFlagGate } from './FeatureFlagGate';
export { focusFirstFocusable } from './focus/focusFirstFocusable';
export {
  consumeChannelHeaderFocus,
  consumeFocusRequest,
  requestChannelHeaderFocus,
  setFocusRequest,
} from './focus/focusRequests';
export { isInUse } from './focus/isInUse';
export { NavigateOnMount } from './focus/NavigateOnMount';
export { SkipLink } from './focus/SkipLink';

export { useEscapeFocusRestore } from './focus/useEscapeFocusRestore';
export { useEscapeToCurrentNavItem } from './focus/useEscapeToCurrentNavItem';
export { useFocusWhen, useListKeyboardFocus } from './focus/useListKeyboardFocus';
export { EmptyState } from './hints/EmptyState';
export { FeatureHint } from './hints/FeatureHint';
export { dismissFeatureHint } from './hints/useFeatureHint';
export { CountdownStore } from './hooks/CountdownStore';
export { ignoreRepeatClick } from './hooks/ignoreRepeatClick';
export { NetworkStatusContext, useNetworkStatus } from './hooks/NetworkStatusContext';
export { useAttempt, useRequest } from './hooks/useAttempt';
export { useCountdown, useCountdownSnapshot } from './hooks/useCountdown';
export { useDebouncedEffect } from './hooks/useDebouncedEffect';
export { useIsMounted } from './hooks/useIsMounted';
export { useIsXlargeScreen } from './hooks/useIsXlargeScreen';
export { useLocalStorageState } from './hooks/useLocalStorageState';
export { useNow } from './hooks/useNow';
export { useOptimisticValue } from './hooks/useOptimisticValue';
export { useSearchParams } from './hooks/useSearchParams';
export { useTimeout } from './hooks/useTimeout';
export { lazyView } from './lazyView';
export { SettingsSidebarItem } from './navigation/SettingsSidebarItem';
export { ShortcutTooltip } from './navigation/ShortcutTooltip';
export { NoteEditor } from './notes/NoteEditor';
export { NoteViewer } from './notes/NoteViewer';
export { RichText } from './notes/RichText';
export { useNoteEditor } from './notes/useNoteEditor';
export { useOverflowDetection } from './notes/useOverflowDetection';
export { InlineBanner } from './notices/InlineBanner';
export { NotificationTone } from './notices/NotificationTone';
export { SnackbarContext, useSnackbar } from './notices/SnackbarContext';
export { SnackbarProvider } from './notices/SnackbarProvider';
export { ToastProvider } from './notices/ToastProvider';
export { disableHotkeyScope, enableHotkeyScope, HotkeyScope } from './shortcuts/HotkeyScope';
export { ShortcutHint } from './shortcuts/ShortcutHint';
export { useHotkey } from './shortcuts/useHotkey';
export { useShortcut } from './shortcuts/useShortcut';
export { DetailPageLayout } from './slideover/DetailPageLayout';
export { SlideOverHeader } from './slideover/SlideOverHeader';
export { SlideOverLayout } from './slideover/SlideOverLayout';
export { SlideOverRouter } from './slideover/SlideOverRouter';
export { SlideOverSection } from './slideover/SlideOverSection';
export { SLIDE_OVER_TITLE_ID } from './slideover/slideOverTitle';
export { slideOverViews } from './slideover/slideOverViews';
export { TitleBar } from './titleBar/TitleBar';
export { Wordmark } from './titleBar/Wordmark';
