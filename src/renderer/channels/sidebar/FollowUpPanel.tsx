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
  measureClockGap,
  PresenceStatusIcon,
  secondsUntil,
  useNow,
  useRequest,
} from '@/renderer/ui';
import styles from './FollowUpPanel.module.css';

const EXTENSION_MINUTES = FOLLOW_UP_EXTENSION_SECONDS / 60;

type FollowUp = {
  validUntil: Timestamp | undefined;
  totalSeconds: number;
  /** How far the service's clock is ahead of this computer's, which may be minutes wrong. */
  clockGapSeconds: number;
};

type Phase = { startedAt: Timestamp; clockGapSeconds: number };

/** The time that a contact-center agent has after a call, with the means to extend or end it. */
export function FollowUpPanel({ isCollapsed }: { isCollapsed: boolean }) {
  const { isVisible, ...followUp } = useFollowUpCountdown();
  const [isDrawn, setIsDrawn] = useState(isVisible);
  if (isVisible && !isDrawn) setIsDrawn(true);
  if (!isDrawn) return null;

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
                <RemainingTime {...followUp} />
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
  // Kept from the beginning: a later change of the status must not move the bar's start. Null while there is none.
  const [phase, setPhase] = useState<Phase | null>();
  if (!isActive && webuser && phase !== null) setPhase(null);
  if (isActive && !phase && lastUpdatedAt && validUntil)
    // One that comes while the app runs has just begun.
    setPhase({
      startedAt: lastUpdatedAt,
      clockGapSeconds: measureClockGap(lastUpdatedAt, validUntil, phase === null),
    });
  return {
    isVisible,
    validUntil,
    totalSeconds: phase && validUntil ? validUntil.seconds - phase.startedAt.seconds : 0,
    clockGapSeconds: phase?.clockGapSeconds ?? 0,
  };
}

function FollowUpControls(followUp: FollowUp) {
  const { validUntil, totalSeconds } = followUp;
  const { webUserId } = useCurrentUser();
  const [runExtension, isExtending] = useRequest('Could not extend follow-up time');
  const [runEnding, isEnding] = useRequest('Could not terminate follow-up time');
  const [isExtensionShown, setIsExtensionShown] = useState(false);
  const [extendedTo, setExtendedTo] = useState(0);

  async function extend() {
    if (!validUntil) return;
    // The listener brings the new end after the answer; a click in between adds another minute to it.
    const seconds = Math.max(validUntil.seconds, extendedTo);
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
      <FollowUpProgressBar {...followUp} />
      <p className={styles.times}>
        <span>{formatMinutesSeconds(Math.max(0, totalSeconds), false)}</span>
        {isExtensionShown && (
          <span className={styles.extension} onAnimationEnd={() => setIsExtensionShown(false)}>
            +{EXTENSION_MINUTES}
          </span>
        )}
        <RemainingTime {...followUp} />
      </p>
    </div>
  );
}

function useRemainingSeconds({ validUntil, clockGapSeconds }: FollowUp): number {
  useNow(1000);
  return validUntil ? Math.max(0, secondsUntil(validUntil) - clockGapSeconds) : 0;
}

const RemainingTime = (followUp: FollowUp) => (
  <span role="timer">{formatMinutesSeconds(useRemainingSeconds(followUp), false)}</span>
);

function FollowUpProgressBar(followUp: FollowUp) {
  const { totalSeconds } = followUp;
  const remainingSeconds = useRemainingSeconds(followUp);
  const percent = totalSeconds > 0 ? Math.min(100, (remainingSeconds / totalSeconds) * 100) : 0;
  return (
    <div className={styles.progress}>
      <span style={{ width: `${percent}%` }} />
    </div>
  );
}
