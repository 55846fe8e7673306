/*
 * Draws the countdown of an agent's follow-up time as a card or, in the collapsed sidebar, as a
 * pill that opens a popover with the same controls. The countdown hook takes the end of the period
 * from the store, remembers its start and hands the end and the total length down to the controls,
 * the bar and the timers. The buttons change neither figure themselves: they send a request, and
 * the new end arrives through the store.
 */
import clsx from 'clsx';
import { useState } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { FOLLOW_UP_EXTENSION_SECONDS, presenceApi } from '@/renderer/core/api';
import { formatMinutesSeconds } from '@/renderer/core/formats/timeFormats';
import type { Timestamp } from '@/renderer/data';
import { getFollowUpState, useCurrentUser, useWebuser } from '@/renderer/store';
import { useMultiCall } from '@/renderer/telephony/react';
import {
  Button,
  ButtonSize,
  FloatingPopover,
  PresenceStatusIcon,
  secondsUntil,
  useRequest,
  useServiceNow,
} from '@/renderer/ui';
import styles from './FollowUpPanel.module.css';

/**
 * Used for display alone, while requests reckon in seconds. The constant has to be a multiple of
 * 60, or the button would show a fraction.
 */
const EXTENSION_MINUTES = FOLLOW_UP_EXTENSION_SECONDS / 60;

/**
 * A total of 0 stands for an unknown start or end; the bar is then drawn empty.
 */
type FollowUp = { validUntil: Timestamp | undefined; totalSeconds: number };

/** The time that a contact-center agent has after a call, with the means to extend or end it. */
export function FollowUpPanel({ isCollapsed }: { isCollapsed: boolean }) {
  const { isVisible, ...followUp } = useFollowUpCountdown();
  // Runs behind the visibility on purpose: it turns true as soon as the panel is visible, but
  // false only when the leaving animation has ended, so that the panel can still be seen going.
  const [isDrawn, setIsDrawn] = useState(isVisible);
  // Setting state while rendering makes React render again at once, before the empty result of
  // this pass reaches the screen. The condition keeps it from looping.
  if (isVisible && !isDrawn) setIsDrawn(true);
  if (!isDrawn) return null;

  // Animation events bubble, so the end of an animation further inside, such as that of the
  // extension mark, must not count as the end of the leaving one. The leaving class has to run an
  // animation, since its end is what removes the panel.
  return (
    <div
      className={clsx(styles.reveal, !isVisible && styles.leaving)}
      inert={!isVisible}
      onAnimationEnd={({ target, currentTarget }) => target === currentTarget && setIsDrawn(isVisible)}
    >
      <div>
        {isCollapsed ? (
          <FloatingPopover
            id="follow-up-compact"
            ariaLabel={t(k.global_zelPbxStatus_label_followUp)}
            placement="right"
            offset={4}
            padding={8}
            themeOverride="dark"
            usePortal
            popoverClassName={styles.popover}
            renderTrigger={(setReference, triggerProps) => (
              <button ref={setReference} type="button" className={styles.pill} {...triggerProps}>
                <PresenceStatusIcon status="FOLLOW_UP" className={styles.icon} />
                <span className="sr-only">{t(k.global_description_postProcessing)}</span>
                <RemainingTime validUntil={followUp.validUntil} />
              </button>
            )}
            content={<FollowUpControls {...followUp} />}
          />
        ) : (
          <section className={styles.card} aria-label={t(k.global_zelPbxStatus_label_followUp)}>
            <FollowUpControls {...followUp} />
          </section>
        )}
      </div>
    </div>
  );
}

function useFollowUpCountdown(): FollowUp & { isVisible: boolean } {
  const webuser = useWebuser(useCurrentUser().webUserId);
  const { activeCall } = useMultiCall();
  const { isActive, isVisible, validUntil, lastUpdatedAt } = getFollowUpState(webuser, activeCall?.direction);
  // Kept from the beginning: a later change of the status must not move the bar's start.
  const [startedAt, setStartedAt] = useState<Timestamp>();
  // With a start at 1000 and an end at 1120 the total is 120. An extension to 1180 that also moves
  // the last update to 1050 leaves the start at 1000, so the total becomes 180. Inactivity clears
  // the start for the next period.
  const start = isActive ? (startedAt ?? lastUpdatedAt) : undefined;
  if (start !== startedAt) setStartedAt(start);
  // The total can be negative if the end lies before the start; its readers treat that as 0.
  return {
    isVisible,
    validUntil,
    totalSeconds: start && validUntil ? validUntil.seconds - start.seconds : 0,
  };
}

function FollowUpControls({ validUntil, totalSeconds }: FollowUp) {
  const { webUserId } = useCurrentUser();
  const [runExtension, isExtending] = useRequest('Could not extend follow-up time');
  const [runEnding, isEnding] = useRequest('Could not terminate follow-up time');
  const [isExtensionShown, setIsExtensionShown] = useState(false);
  // The end that the last successful extension should lead to, in seconds; 0 before the first one.
  const [extendedTo, setExtendedTo] = useState(0);

  async function extend() {
    if (!validUntil) return;
    // The listener brings the new end after the answer; a click in between adds another minute to it.
    const seconds = Math.max(validUntil.seconds, extendedTo);
    // The request carries the end before the extension, not the new one. With 60 seconds a click,
    // an end of 1000 is sent as 1000, and a second click before the store has caught up sends
    // 1060. A failure leaves the remembered end alone, so another try sends the same base.
    const isExtended = await runExtension(() => presenceApi.extendFollowUp(webUserId, { seconds }));
    if (isExtended) setExtendedTo(seconds + FOLLOW_UP_EXTENSION_SECONDS);
    setIsExtensionShown(isExtended);
  }

  return (
    <div className={styles.controls}>
      <p className={styles.title}>
        <PresenceStatusIcon status="FOLLOW_UP" className={styles.icon} />
        {t(k.global_description_postProcessing)}
      </p>
      <div className={styles.buttons}>
        <Button buttonSize={ButtonSize.SMALL} loading={isExtending} onClick={extend}>
          <Icons.Add />
          <span className="sr-only">+</span>
          {t(k.global_description_followUp_extend_button, EXTENSION_MINUTES)}
        </Button>
        <Button
          buttonSize={ButtonSize.SMALL}
          loading={isEnding}
          onClick={() => runEnding(() => presenceApi.endFollowUp(webUserId))}
        >
          <Icons.Close />
          {t(k.global_description_followUp_end_button)}
        </Button>
      </div>
      <FollowUpProgressBar validUntil={validUntil} totalSeconds={totalSeconds} />
      <p className={styles.times}>
        <span>{formatMinutesSeconds(Math.max(0, totalSeconds), false)}</span>
        {isExtensionShown && (
          <span className={styles.extension} onAnimationEnd={() => setIsExtensionShown(false)}>
            +{EXTENSION_MINUTES}
          </span>
        )}
        <RemainingTime validUntil={validUntil} />
      </p>
    </div>
  );
}

/**
 * Called in the timer and the bar rather than in the panel, so that a tick redraws these and not
 * the buttons. An unknown or past end gives 0.
 */
function useRemainingSeconds(validUntil: Timestamp | undefined): number {
  const now = useServiceNow(1000);
  return validUntil ? Math.max(0, secondsUntil(validUntil, now)) : 0;
}

const RemainingTime = ({ validUntil }: Pick<FollowUp, 'validUntil'>) => (
  <span role="timer">{formatMinutesSeconds(useRemainingSeconds(validUntil), false)}</span>
);

function FollowUpProgressBar({ validUntil, totalSeconds }: FollowUp) {
  const remainingSeconds = useRemainingSeconds(validUntil);
  // 90 seconds left of 120 give 75 percent. The upper bound holds the bar within its track when
  // more time is left than the total, and the check for 0 avoids a division by it.
  const percent = totalSeconds > 0 ? Math.min(100, (remainingSeconds / totalSeconds) * 100) : 0;
  return (
    <div className={styles.progress}>
      <span style={{ width: `${percent}%` }} />
    </div>
  );
}
