import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import type { CallRecord } from '@/renderer/core/calls/CallRecord';
import {
  type CallLogSession,
  isContactCenterChannel,
  isDndWithFollowUp,
  type RootState,
  useAppSelector,
} from '@/renderer/store';
import { type CountdownStore, SLIDE_OVER_TITLE_ID, useCountdown, useTimeout } from '@/renderer/ui';

const REVIEW_SECONDS = { 'suppress-opening-after-call': 3, 'open-after-call': 10 };
/** The app learns of a call's end before its user's presence changes from busy to follow-up. */
const PRESENCE_LAG_MS = 3000;
/** The follow-up begins before the review is on screen, and so runs out before the countdown. */
const COUNTDOWN_LAG_SECONDS = 5;

/** The time that a contact center gives its agents after this call; 0 for any other call. */
function getFollowUpSeconds({ account }: RootState, { direction, inboxEventIdentifier }: CallRecord): number {
  const channel = account.channels.find(({ id }) => id === inboxEventIdentifier.channelId);
  return direction === 'INCOMING' && isContactCenterChannel(channel) ? (channel?.followUpTime ?? 0) : 0;
}

const isUserWorkingInSlideOver = () =>
  !!document.activeElement?.matches(`[aria-labelledby="${SLIDE_OVER_TITLE_ID}"] *`);

/** The countdown that ends a review by itself. It starts at most once: after a pause the user decides. */
export function useReviewCountdown(
  session: CallLogSession,
  isReview: boolean,
  onEnd: () => void,
): CountdownStore {
  const followUpSeconds = useAppSelector((state) => getFollowUpSeconds(state, session.call));
  const behavior = useAppSelector((state) => state.settings.callDetailSlideOverBehavior);
  const countdown = useCountdown(followUpSeconds || REVIEW_SECONDS[behavior], onEnd);

  const hasBegun = useRef(false);
  // Before the slide-over takes the focus itself, which isn't somebody working in it.
  useLayoutEffect(() => {
    // A setting that is changed during the review brings a new countdown.
    if (!isReview || hasBegun.current) return;
    hasBegun.current = true;
    if (!isUserWorkingInSlideOver() && !session.getViewState().hasPushFailed) countdown.start();
  }, [countdown, isReview, session]);

  const owner = useAppSelector(({ account }) =>
    account.webusers.find(({ id }) => id === session.identifier.owner),
  );
  const [isPresenceDue, setIsPresenceDue] = useState(false);
  useTimeout(() => setIsPresenceDue(true), isReview ? PRESENCE_LAG_MS : null);
  const status = owner?.zelPbxStatus;
  const isInFollowUp =
    status === 'FOLLOW_UP' || isDndWithFollowUp(owner) || (status === 'BUSY' && !isPresenceDue);
  const isOutOfFollowUp = followUpSeconds > 0 && !isInFollowUp;
  const isAskedToSave = useAppSelector(({ dialog }) => dialog.confirmDialog !== null);
  useEffect(() => {
    const isCutShort = isOutOfFollowUp && countdown.secondsLeft > COUNTDOWN_LAG_SECONDS;
    if (isReview && (isCutShort || isAskedToSave)) countdown.pause();
  }, [countdown, isReview, isOutOfFollowUp, isAskedToSave]);

  const followUpEnd = owner?.zelPbxStatusValidUntil?.seconds;
  const previousFollowUpEnd = useRef(followUpEnd);
  useEffect(() => {
    const isExtended =
      !!followUpEnd && !!previousFollowUpEnd.current && followUpEnd > previousFollowUpEnd.current;
    if (followUpSeconds > 0 && isExtended) countdown.pause();
    previousFollowUpEnd.current = followUpEnd;
  }, [countdown, followUpSeconds, followUpEnd]);

  return countdown;
}
