import { hideSlideover, setCurrentSlideover, useAppDispatch, useCurrentUser } from '@/renderer/store';
import { HotkeyScope, useShortcut } from '@/renderer/ui';
import { callLoggingRequest, getOpenCallLogging } from './callLoggingRequest';
import { useMultiCall } from './MultiCallContext';

/** Opens and closes the log of the running call. */
export function useCallLoggingShortcut(): void {
  const { activeCall } = useMultiCall();
  const { webUserId } = useCurrentUser();
  const dispatch = useAppDispatch();
  const toggleSlideOver = () => {
    if (!activeCall) return;
    if (getOpenCallLogging(activeCall)) dispatch(hideSlideover());
    else dispatch(setCurrentSlideover(callLoggingRequest(activeCall, webUserId)));
  };
  useShortcut('call.logging', toggleSlideOver, {
    enabled: !!activeCall,
    scopes: [HotkeyScope.CALL_ESTABLISHED, HotkeyScope.CALL_OUTGOING],
  });
}
