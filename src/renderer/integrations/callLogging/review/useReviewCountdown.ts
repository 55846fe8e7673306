import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import type { CallRecord } from '@/renderer/core/calls/CallRecord';
import {
  type CallLogSession,
  isContactCenterChannel,
  isDndWithFollowUp,
  type RootState,
  useAppSelector,
} from '@/renderer/store';
import { SLIDE_OVER_TITLE_ID, useCountdown, useTimeout } from '@/renderer/ui';
import { useSessionState } from '../useCallLogSession';

const REVIEW_SECONDS = { 'suppress-opening-after-call': 3, 'open-after-call': 10 };
/** Whoever works by keyboard may only hear of the countdown, and needs time to listen and to stop it. */
const KEYBOARD_REVIEW_SECONDS = 20;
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
export function useReviewCountdown(session: CallLogSession, isReview: boolean, onEnd: () => void) {
  const followUpSeconds = useAppSelector((state) => getFollowUpSeconds(state, session.call));
  const behavior = useAppSelector((state) => state.settings.callDetailSlideOverBehavior);
  const [wasReview, setWasReview] = useState(false);
  const [isByKeyboard, setIsByKeyboard] = useState(false);
  if (isReview !== wasReview) {
    setWasReview(isReview);
    setIsByKeyboard(!!document.activeElement?.matches(':focus-visible'));
  }
  const reviewSeconds = isByKeyboard ? KEYBOARD_REVIEW_SECONDS : REVIEW_SECONDS[behavior];
  const countdown = useCountdown(followUpSeconds || reviewSeconds, onEnd);

  // A setting that is changed during the review brings a new countdown.
  const mayStart = useRef(true);
  const pause = useCallback(() => {
    if (isReview) mayStart.current = false;
    return countdown.pause();
  }, [countdown, isReview]);
  // Before the slide-over takes the focus itself, which isn't somebody working in it.
  useLayoutEffect(() => {
    if (isReview && (isUserWorkingInSlideOver() || session.getViewState().hasPushFailed))
      mayStart.current = false;
  }, [isReview, session]);
  // Where the stored log comes late, a short time would be over before anybody can write.
  const isTooEarly = useSessionState(session, 'noteLoading') && followUpSeconds === 0;
  useLayoutEffect(() => {
    if (!isReview || isTooEarly || !mayStart.current) return;
    mayStart.current = false;
    countdown.start();
  }, [countdown, isReview, isTooEarly]);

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
    if (isReview && (isCutShort || isAskedToSave)) pause();
  }, [countdown, pause, isReview, isOutOfFollowUp, isAskedToSave]);

  const followUpEnd = owner?.zelPbxStatusValidUntil?.seconds;
  const previousFollowUpEnd = useRef(followUpEnd);
  useEffect(() => {
    const isExtended =
      !!followUpEnd && !!previousFollowUpEnd.current && followUpEnd > previousFollowUpEnd.current;
    if (followUpSeconds > 0 && isExtended) pause();
    previousFollowUpEnd.current = followUpEnd;
  }, [pause, followUpSeconds, followUpEnd]);

  return { countdown, pause };
}
