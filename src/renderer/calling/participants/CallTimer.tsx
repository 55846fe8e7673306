/*
 * Shows how long a call has lasted, either as plain text or as a badge that also tells whether the
 * AI follows it. Both kinds draw the time through `CallTime`, which runs until it is given an end.
 * The badge keeps no state of its own: pause, quota and open menu come in as props, and its menu
 * reports back through the callbacks.
 */
import clsx from 'clsx';
import { k, t } from '@/i18n';
import { SolidIcons } from '@/renderer/assets/icons';
import { formatMinutesSeconds } from '@/renderer/core/formats/timeFormats';
import { Menu, Tooltip, useAttempt, useNow } from '@/renderer/ui';
import styles from './CallTimer.module.css';

type PlainCallTimerProps = {
  start: Date;
  /** Freezes the time. */
  end?: Date | null;
};

export type CallTimerProps = PlainCallTimerProps & {
  /** Whether to tell if the AI follows the call, and to let the user decide about it. */
  hasAi: boolean;
  /**
   * Pausing is final on such a call: the trigger of the menu is disabled while processing is
   * paused.
   */
  isZelCall: boolean;
  /** Whether a menu of the same card is open, which keeps the tooltip closed. */
  popoverOpen: boolean;
  /**
   * Called as the badge's own menu opens and closes, so that `popoverOpen` can cover this menu
   * too.
   */
  setPopoverOpen: (isOpen: boolean) => void;
  isProcessingPaused: boolean;
  toggleAiProcessing: () => Promise<unknown>;
  /**
   * Goes before `isProcessingPaused`: the badge then has no menu, only a tooltip about the quota.
   */
  boostsExhausted?: boolean;
};

export const CallTimer = (props: CallTimerProps) =>
  props.hasAi ? <AiBadge {...props} /> : <PlainCallTimer {...props} />;

/**
 * `CallTimer` passes all its props on to here. `CallTime` picks out `start` and `end`, so the
 * others don't reach the DOM.
 */
export const PlainCallTimer = (props: PlainCallTimerProps) => (
  <span className={styles.timer}>
    <CallTime {...props} />
  </span>
);

/**
 * With an end, `RunningTime` isn't mounted and nothing ticks.
 */
const CallTime = ({ start, end }: PlainCallTimerProps) =>
  end ? formatDuration(start, end) : <RunningTime start={start} />;

/**
 * The formatter takes seconds: 125,000 ms become 125 and read `02:05`. An end before the start, as
 * when two clocks differ, counts as zero and not as a negative time.
 */
const formatDuration = (start: Date, end: Date): string =>
  formatMinutesSeconds(Math.max(0, end.getTime() - start.getTime()) / 1000);

/** Looks more often than once a second, so that a late tick never skips one. */
const RunningTime = ({ start }: { start: Date }) => formatDuration(start, useNow(250).now);

function AiBadge({
  start,
  end,
  popoverOpen,
  setPopoverOpen,
  isProcessingPaused,
  boostsExhausted = false,
  isZelCall,
  toggleAiProcessing,
}: CallTimerProps) {
  const isInactive = boostsExhausted || isProcessingPaused;
  const Icon = isInactive ? SolidIcons.AiSparksInactive : SolidIcons.AiSparks;
  const look = clsx(styles.timer, styles.badge, isInactive && styles.inactive);
  // Serves as the tooltip and, for screen readers, as part of the trigger's name. An exhausted
  // quota replaces it in both places.
  const state = t(
    isProcessingPaused ? k.callHeader_popover_ai_inactive_label : k.callHeader_popover_ai_active_label,
  );
  const content = (
    <>
      <Icon size={12} />
      <CallTime start={start} end={end} />
      <span className="sr-only">
        {boostsExhausted ? t(k.callHeader_popover_ai_boostsExhausted_title) : state}
      </span>
    </>
  );
  const attempt = useAttempt();
  const toggle = () => attempt('Could not toggle the AI processing of the call', toggleAiProcessing);

  // Must come before the menu, which would otherwise offer to pause or resume although the quota
  // is used up.
  if (boostsExhausted) {
    return (
      <Tooltip content={<QuotaHint />} placement="bottom" disabled={popoverOpen} usePortal>
        <span className={look}>{content}</span>
      </Tooltip>
    );
  }
  return (
    <Menu onOpenChange={setPopoverOpen}>
      <Tooltip content={state} placement="bottom" disabled={popoverOpen} usePortal>
        {/* The text inside is the name. */}
        <Menu.Trigger ariaLabel="" className={look} disabled={isZelCall && isProcessingPaused}>
          {content}
        </Menu.Trigger>
      </Tooltip>
      <Menu.List align="center">
        <Menu.List.Item className={styles.note}>
          {t(
            isProcessingPaused
              ? k.callHeader_popover_ai_paused_description
              : k.callHeader_popover_ai_description,
          )}
        </Menu.List.Item>
        <Menu.List.Item critical={!isProcessingPaused} onClick={toggle}>
          {isProcessingPaused ? <SolidIcons.AiSparks /> : <SolidIcons.AiSparksInactive />}
          {t(getToggleText(isZelCall, isProcessingPaused))}
        </Menu.List.Item>
      </Menu.List>
    </Menu>
  );
}

/** On the zel PBX there is no way back. */
function getToggleText(isZelCall: boolean, isPaused: boolean) {
  if (isPaused) return k.callHeader_popover_resume_ai_button_label;
  return isZelCall ? k.callHeader_popover_ai_button_label : k.callHeader_popover_ai_pause_button_label;
}

const QuotaHint = () => (
  <>
    {t(k.callHeader_popover_ai_boostsExhausted_title)}
    <br />
    {t(k.callHeader_popover_ai_boostsExhausted_description)}
  </>
);
