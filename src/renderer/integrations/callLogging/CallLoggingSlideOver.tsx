/*
 * Puts a call log session into a slide-over and, in the review after the call, adds the bar that
 * pushes it. The countdown and the bar both end in `finish`, which pushes and may then offer a
 * rating. Session state is read by subscription, so changes made elsewhere show up here. A click
 * or input in the body pauses the countdown, so the log is not pushed while somebody works on it.
 */
import { useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { k, t } from '@/i18n';
import type { SlideOverParams } from '@/renderer/store';
import { useMultiCall } from '@/renderer/telephony/react';
import {
  DetailPageLayout,
  InlineBanner,
  SlideOverHeader,
  useHotkey,
  useIsDialogOpen,
  useReloadQuestion,
} from '@/renderer/ui';
import { CallLogContent } from './CallLogContent';
import styles from './CallLoggingSlideOver.module.css';
import { NOT_FOUND } from './documents/useInboxEvent';
import { PushToCrmOverlay } from './PushToCrmOverlay';
import { useCallRatingOffer } from './review/useCallRatingOffer';
import { useReviewCountdown } from './review/useReviewCountdown';
import { useCallLoggingActions } from './useCallLoggingActions';
import { useCallLogSession, useSessionState } from './useCallLogSession';

/** The record that the user keeps of a call: while it runs, and as the review that ends with the push. */
export function CallLoggingSlideOver({ config, call, callLogIdentifier }: SlideOverParams['callLogging']) {
  const session = useCallLogSession(callLogIdentifier, call);
  const profile = useSessionState(session, 'crm');
  const isPushing = useSessionState(session, 'isPushing');
  // The getter is read again after each notice from the session, and React renders anew only when
  // its value differs.
  const canBeSaved = useSyncExternalStore(session.subscribe, () => session.canBeSaved);
  const hasText = useSyncExternalStore(session.subscribe, () => session.hasText);
  // Any other log is kept for the next page.
  useReloadQuestion(!canBeSaved && hasText);
  const { onPush, onSlideOverClose } = useCallLoggingActions();
  const offerCallRating = useCallRatingOffer(session);
  const isDialogOpen = useIsDialogOpen();
  const [isPicking, setIsPicking] = useState(false);

  // This flag alone tells the review from the running call: it sets the phase, goes to the
  // countdown and lets the bar appear.
  const isReview = config.autoClose;
  const phase = isReview ? 'post_call_editing' : 'in_call';
  const isCrmLayout =
    profile?.hasCallEventGrant ||
    profile?.integration.features.includes('EVENT_CALL_INTEGRATION_ENTITIES_CREATE');

  // The bar passes true and an expired countdown false. A rating is offered only when `onPush`
  // reports success; otherwise the slide-over just stays without one.
  const finish = async (isByHand: boolean) => {
    if (await onPush(phase, callLogIdentifier.sessionId, isByHand)) offerCallRating();
  };
  const { countdown, pause } = useReviewCountdown(session, isReview, () => void finish(false));
  const close = () => onSlideOverClose(phase);
  // An open dialog or record picker has the first claim on Escape. In a review without the CRM
  // layout the key does nothing, while the header's close button still works.
  useHotkey('esc', close, { enabled: !isDialogOpen && !isPicking && (!!isCrmLayout || !isReview) });

  const body = useRef<HTMLDivElement>(null);
  // Any active call counts, even one that belongs to another log, because only the room its card
  // takes matters here.
  const hasCallCard = !!useMultiCall().activeCall;
  // biome-ignore lint/correctness/useExhaustiveDependencies: the bar comes and the call's card goes while somebody writes
  useEffect(() => {
    // With `nearest`, a field that is already in view does not move. If nothing in the body has
    // the focus, nothing is scrolled.
    body.current?.querySelector(':focus')?.scrollIntoView({ block: 'nearest' });
  }, [isReview, hasCallCard]);

  return (
    <DetailPageLayout
      header={
        <SlideOverHeader
          headline={t(
            isCrmLayout && !isReview ? k.callLogging_slideover_headline : k.callList_text_detail_title,
          )}
          onClose={close}
        />
      }
      footer={
        isReview &&
        canBeSaved && (
          <PushToCrmOverlay
            onSubmit={() => void finish(true)}
            noteOnly={!profile?.userCanCallLog}
            loading={isPushing}
            postCallReviewCountdown={countdown}
          />
        )
      }
    >
      {/* What is being pushed stays as it is. */}
      <div ref={body} className={styles.body} inert={isPushing} onClickCapture={pause} onInput={pause}>
        {!canBeSaved && <InlineBanner message={NOT_FOUND} />}
        <CallLogContent
          session={session}
          crm={isCrmLayout ? profile : undefined}
          stopCountdown={pause}
          onPickingChange={setIsPicking}
        />
      </div>
    </DetailPageLayout>
  );
}
