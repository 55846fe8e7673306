import { useEffect, useEffectEvent, useRef } from 'react';
import { isTyping } from '@/renderer/core/isTyping';
import type { InboxEvent } from '@/renderer/data';
import {
  hasUnsavedCallLog,
  hideSlideover,
  resetCallLoggingStore,
  showCallLoggingDialog,
  useAppDispatch,
  useAppSelector,
} from '@/renderer/store';

/** An event that leaves the list of open events takes its detail with it. Unsaved changes are asked about first. */
export function useCloseOnResolvedInOpenFilter({ id, unresolved }: InboxEvent, channelId: string): void {
  const dispatch = useAppDispatch();
  const hasChanges = useAppSelector(hasUnsavedCallLog);
  const isPushing = useAppSelector(({ callLogging }) => callLogging.isPushing);
  const showsOpenOnly = useAppSelector(({ settings }) =>
    settings.inboxViewState.some((entry) => entry.channelId === channelId && entry.value === 'unresolved'),
  );
  const isFilteredOut = showsOpenOnly && !unresolved;
  const wasFilteredOut = useRef(isFilteredOut);

  const close = useEffectEvent(() => {
    // The question would take the focus, and the next blank would answer it. Closing by hand asks it later.
    if (hasChanges && isTyping()) return;
    if (hasChanges) return void dispatch(showCallLoggingDialog({ phase: 'post_call' }));
    dispatch(hideSlideover());
    if (!isPushing) dispatch(resetCallLoggingStore({ sessionId: id }));
  });
  useEffect(() => {
    if (isFilteredOut && !wasFilteredOut.current) close();
    wasFilteredOut.current = isFilteredOut;
  }, [isFilteredOut]);
}
