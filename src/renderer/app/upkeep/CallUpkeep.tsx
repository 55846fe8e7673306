/*
 * Runs the hooks that serve calls and draws nothing. The memo without props keeps a render of the
 * parent from running them all again; their own state and store subscriptions still do. The error
 * boundary is the outer component because it catches only what is thrown below it.
 */
import { memo } from 'react';
import { useResolveOpenEventsOnAccept } from '@/renderer/inbox/useResolveOpenEventsOnAccept';
import { usePushBeforeSignOut } from '@/renderer/integrations/callLogging/callLogKeeping';
import { useCallLogPushErrorSnackbar } from '@/renderer/integrations/callLogging/useCallLogPushErrorSnackbar';
import {
  useCallErrorSnackbar,
  useCallLoggingOnCallEnd,
  useCallWindowBehavior,
  useIncomingCallNotification,
} from '@/renderer/telephony/react';
import { ErrorBoundary } from '@/renderer/ui';
import { useCrmFrameConnection } from './useCrmFrameConnection';
import { useDeepLinks } from './useDeepLinks';
import { useExpiredLogin } from './useExpiredLogin';
import { useIncomingCallShortcutSync } from './useIncomingCallShortcutSync';
import { useMissedCallsBadge } from './useMissedCallsBadge';
import { usePlatformNotifications } from './usePlatformNotifications';
import { useWindowAtWork } from './useWindowAtWork';

/** What calls need as long as the user is signed in, whichever screen shows. A crash here takes no call with it. */
export const CallUpkeep = memo(function CallUpkeep() {
  return (
    <ErrorBoundary fallback={null}>
      <CallHooks />
    </ErrorBoundary>
  );
});

/**
 * The hooks share one component, so an error that one throws while rendering or in an effect ends
 * them all together: the boundary then unmounts this component, and their effects are cleaned up.
 * A rejected promise or an error in an event handler doesn't reach the boundary, so the hooks must
 * catch those themselves.
 */
function CallHooks() {
  useCallErrorSnackbar();
  useCallLogPushErrorSnackbar();
  usePushBeforeSignOut();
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
