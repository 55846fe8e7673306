/*
 * Offers a rating dialog for a reviewed call and tracks that it was shown. The hook follows the
 * active call in a ref, and the function it returns reads that ref and the store when it is
 * called, which can be long after the render that made it.
 */
import { useEffect, useRef } from 'react';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { appStore, type CallLogSession, showDialog, useAppDispatch } from '@/renderer/store';
import { useMultiCall } from '@/renderer/telephony/react';
import { shouldShowCallRating } from './shouldShowCallRating';

/** Returns the function that asks, now and then, how a reviewed call sounded. */
export function useCallRatingOffer(session: CallLogSession): () => void {
  const dispatch = useAppDispatch();
  const { activeCall, getEngine } = useMultiCall();
  const callId = session.identifier.sessionId;
  const isInNextCall = useRef(false);
  useEffect(() => {
    // The reviewed call may itself still be the active one, so only a different id counts as the
    // next call.
    isInNextCall.current = !!activeCall && activeCall.inboxEventIdentifier.docId !== callId;
  }, [activeCall, callId]);

  return () => {
    const { establishedAt, terminatedAt, direction } = session.call;
    const { dialog, slideover } = appStore.getState();
    // A slow push can end when the user has long moved on.
    if (isInNextCall.current || dialog.currentDialog || slideover.currentSlideover) return;
    // The rating check comes last because its yes is stored and counts towards the weekly limit;
    // asked earlier, it could use up a question that is never shown.
    if (!establishedAt || !terminatedAt || !shouldShowCallRating()) return;

    const durationMs = terminatedAt - establishedAt;
    const callEngine = getEngine();
    const params = { callId, callDuration: String(durationMs), callEngine, callDirection: direction };
    dispatch(showDialog({ type: 'call-rating', params }));
    amplitudeTrack({
      name: 'Call Rating Dialog Viewed',
      properties: {
        call_id: callId,
        call_duration: Math.floor(durationMs / 1000),
        call_engine: callEngine,
        call_direction: direction.toLowerCase(),
      },
    });
  };
}
