/*
 * Draws the submit bar and, if a countdown is given, shows its time inside the button. The bar
 * only reads the countdown; what happens at its end is up to whoever created it. The button and
 * the shortcut share `submit`, which first pauses the countdown and then calls `onSubmit`.
 */
import clsx from 'clsx';
import { k, t } from '@/i18n';
import { formatMinutesSeconds } from '@/renderer/core/formats/timeFormats';
import { Keys, primaryModifierKey } from '@/renderer/core/shortcuts';
import {
  type CountdownStore,
  ShortcutHint,
  useCountdownSnapshot,
  useHotkey,
  useIsDialogOpen,
} from '@/renderer/ui';
import { PushToCrmButton } from './PushToCrmButton';
import styles from './PushToCrmOverlay.module.css';

type PushToCrmOverlayProps = {
  onSubmit: () => void;
  /** False lets the bar fade out; whoever renders it removes it after that. */
  show?: boolean;
  /** The log goes to no CRM. */
  noteOnly: boolean;
  loading?: boolean;
  /** Submits by itself when it runs out. */
  postCallReviewCountdown?: CountdownStore;
};

/** The bar that ends the editing of a call log, for the footer of a slide-over. */
export function PushToCrmOverlay({
  onSubmit,
  show = true,
  noteOnly,
  loading = false,
  postCallReviewCountdown,
}: PushToCrmOverlayProps) {
  const countdown = useCountdownSnapshot(postCallReviewCountdown);
  // False without a countdown, and also once it has been paused or has ended.
  const showsTime = !!countdown && !countdown.paused && !countdown.ended;
  const isDialogOpen = useIsDialogOpen();

  const submit = () => {
    // Comes before the submit, so that the time cannot run out during the push and start another
    // one.
    postCallReviewCountdown?.pause();
    onSubmit();
  };
  // Also works from inside the note and other text boxes. It is off while the bar leaves, a push
  // runs or a dialog is open, so the keys cannot submit twice or from behind a dialog.
  useHotkey('mod+enter', submit, {
    enabled: show && !loading && !isDialogOpen,
    enableOnContentEditable: true,
    enableOnFormTags: ['textbox'],
    preventDefault: true,
  });

  const text = t(
    noteOnly ? k.callLogging_noteOnly_slideOver_triggerButton : k.callLogging_slideOver_triggerButton,
  );
  // With a duration of 30 the button fills over 30 seconds, a pause completes the fill at once,
  // and an ended countdown shows no fill. The alert names the whole duration and not the seconds
  // left, so its text stays the same from tick to tick.
  return (
    <div className={clsx(styles.bar, !show && styles.leaving)} data-cy="push-to-crm-overlay">
      {showsTime && (
        <p className="sr-only" role="alert">
          {t(k.callLogging_slideOver_countdown_announcement, countdown.duration)}
        </p>
      )}
      <PushToCrmButton
        onClick={submit}
        loading={loading}
        label={text}
        timerDuration={showsTime ? countdown.duration : undefined}
        fillComplete={countdown?.paused && !countdown.ended}
      >
        <ShortcutHint
          name={showsTime ? `${formatMinutesSeconds(countdown.secondsLeft, false)} ${text}` : text}
          combination={[primaryModifierKey, Keys.enter]}
          interactive={false}
          variant="onIntense"
          classname={styles.hint}
        />
      </PushToCrmButton>
    </div>
  );
}
