import { hideSlideover, showSlideover, useAppDispatch, useCurrentUser } from '@/renderer/store';
import { HotkeyScope, useIsDialogOpen, useShortcut } from '@/renderer/ui';
import { callLoggingRequest, getOpenCallLogging } from './callLoggingRequest';
import { useMultiCall } from './MultiCallContext';

/** Opens and closes the log of the running call. */
export function useCallLoggingShortcut(): void {
  const { activeCall } = useMultiCall();
  const { webUserId } = useCurrentUser();
  const dispatch = useAppDispatch();
  const isDialogOpen = useIsDialogOpen();
  const toggleSlideOver = () => {
    if (!activeCall) return;
    if (getOpenCallLogging(activeCall) && !isDialogOpen) dispatch(hideSlideover());
    else dispatch(showSlideover(callLoggingRequest(activeCall, webUserId)));
  };
  useShortcut('call.logging', toggleSlideOver, {
    enabled: !!activeCall,
    scopes: [HotkeyScope.CALL_ESTABLISHED, HotkeyScope.CALL_OUTGOING],
    // The log that it has opened has the caret in its note.
    enableOnFormTags: ['textbox'],
    enableOnContentEditable: true,
  });
}
