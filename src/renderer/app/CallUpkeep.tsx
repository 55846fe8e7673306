/*
 * Runs the hooks that accompany calls in a component that draws nothing. It takes no props and is
 * memoized, so a new render of its parent leaves it alone. The hooks share one fate: when one
 * throws while rendering, the boundary unmounts them all, and the screens beside them go on.
 */
import { memo } from 'react';
import { useResolveOpenEventsOnAccept } from '@/renderer/inbox/useResolveOpenEventsOnAccept';
import { useCallLogPushErrorSnackbar } from '@/renderer/integrations/callLogging/useCallLogPushErrorSnackbar';
import { useCallLogKeeping } from '@/renderer/integrations/callLogging/useUnsentCallLogs';
import {
  useCallErrorSnackbar,
  useCallLoggingOnCallEnd,
  useCallWindowBehavior,
  useIncomingCallNotification,
} from '@/renderer/telephony/react';
import { ErrorBoundary } from '@/renderer/ui';
import { useCrmFrameConnection } from './layout/useCrmFrameConnection';
import { useDeepLinks } from './layout/useDeepLinks';
import { useExpiredLogin } from './layout/useExpiredLogin';
import { useIncomingCallShortcutSync } from './layout/useIncomingCallShortcutSync';
import { useMissedCallsBadge } from './layout/useMissedCallsBadge';
import { usePlatformNotifications } from './layout/usePlatformNotifications';
import { useWindowAtWork } from './layout/useWindowAtWork';

/** What calls need as long as the user is signed in, whichever screen shows. A crash here takes no call with it. */
export const CallUpkeep = memo(function CallUpkeep() {
  return (
    <ErrorBoundary fallback={null}>
      <CallHooks />
    </ErrorBoundary>
  );
});

/**
 * The hooks need this component of their own below the boundary. A boundary catches only what its
 * descendants throw, so a hook called in CallUpkeep itself would take its error past it to a
 * boundary further up.
 */
function CallHooks() {
  useCallErrorSnackbar();
  useCallLogPushErrorSnackbar();
  useCallLogKeeping();
  useCallLoggingOnCallEnd();
  useIncomingCallNotification();
  useCallWindowBehavior();
  useResolveOpenEventsOnAccept();
  useIncomingCallShortcutSync();
  useDeepLinks();
  useCrmFrameConnection();
  usePlatformNotifications();
  useWindowAtWork();
  useExpiredLogin();
  useMissedCallsBadge();
  return null;
}
