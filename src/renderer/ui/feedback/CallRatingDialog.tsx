/*
 * Asks how a call sounded and passes the answer on with the call's data, which comes from the
 * search parameters. A countdown runs from the start and closes the dialog when it ends; a bad
 * rating or the Tab key pauses it, and a finished rating ends it at once. `RatingForm` leads from
 * the thumbs to the reasons and, for the reason "other", to `RatingNote`; each path ends in the
 * same `onSubmit`. Closing by the button or by the countdown reports nothing.
 */
import { useEffect, useRef, useState } from 'react';
import { k, type TranslationEntry, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { isTyping } from '@/renderer/core/isTyping';
import { useDialogState } from '@/renderer/store';
import { Button } from '../controls/button/Button';
import { ButtonSize, ButtonType } from '../controls/button/buttonTypes';
import { IconButton } from '../controls/button/IconButton';
import { TextArea } from '../controls/field/TextArea';
import { DialogShell } from '../dialogs/DialogShell';
import type { DialogViewProps } from '../dialogs/dialogViews';
import { useDialogTitleId } from '../dialogs/useDialogTitleId';
import { ignoreRepeatClick } from '../hooks/ignoreRepeatClick';
import { useCountdown } from '../hooks/useCountdown';
import { useSearchParams } from '../hooks/useSearchParams';
import { useHotkey } from '../shortcuts/useHotkey';
import styles from './CallRatingDialog.module.css';
import { type CallRating, CallRatingReason, trackCallRating } from './trackCallRating';

const SECONDS_TO_ANSWER = 8;
const MAXIMUM_NOTE_LENGTH = 1024;

/**
 * The buttons appear in this order. `NO_REASON` is left out, as it goes with a good rating.
 */
const REASONS: [CallRatingReason, TranslationEntry][] = [
  [CallRatingReason.BAD_QUALITY, k.callRating_dialog_badSoundQuality_button_label],
  [CallRatingReason.DROPOUT, k.callRating_dialog_skips_button_label],
  [CallRatingReason.VOLUME, k.callRating_dialog_volume_button_label],
  [CallRatingReason.DELAY, k.callRating_dialog_delays_button_label],
  [CallRatingReason.NO_AUDIO, k.callRating_dialog_noAudio_button_label],
  [CallRatingReason.ONLY_OUTGOING, k.callRating_dialog_audioOutgoingOnly_button_label],
  [CallRatingReason.ONLY_INCOMING, k.callRating_dialog_audioIncomingOnly_button_label],
  [CallRatingReason.OTHER, k.callRating_dialog_other_button_label],
];

/** Asks after some calls how they sounded, and goes away by itself when nobody cares. */
export function CallRatingDialog({ closeDialog }: DialogViewProps) {
  const { isAnimatingOut } = useDialogState();
  const call = useSearchParams();
  // Read once, at the first render, so the shell stays modal or not for its whole life, wherever
  // the focus goes later. `initialFocus` below asks afresh instead.
  const [wasTyping] = useState(isTyping);
  // A missing and an empty `callId` both count as unknown; the dialog then closes straight away
  // and no countdown starts.
  const isKnownCall = !!call.get('callId');
  const countdown = useCountdown(SECONDS_TO_ANSWER, closeDialog);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the question is asked once.
  useEffect(() => {
    if (isKnownCall) countdown.start();
    else closeDialog();
  }, []);

  // Whoever goes through the dialog by keyboard needs longer.
  useHotkey('tab, shift+tab', countdown.pause);

  // Has to stay below the hooks, which React needs in the same order on every render. The effect
  // above still runs and closes the dialog.
  if (!isKnownCall) return null;
  return (
    <DialogShell
      type="call-rating"
      animatingOut={isAnimatingOut === 'call-rating'}
      // Nobody asked for it: the next blank of somebody who is typing would be a good rating.
      initialFocus={() => !isTyping() && null}
      isModal={!wasTyping}
    >
      <RatingForm
        onBadRating={countdown.pause}
        onSubmit={(rating) => {
          // Its end closes the dialog.
          countdown.forceEnd();
          // `call` is held by this closure, so the report has its data although the dialog is
          // already closing.
          trackCallRating(call, rating);
        }}
        onClose={closeDialog}
      />
    </DialogShell>
  );
}

type RatingFormProps = {
  onBadRating: () => void;
  onSubmit: (rating: CallRating) => void;
  onClose: () => void;
};

function RatingForm({ onBadRating, onSubmit, onClose }: RatingFormProps) {
  const titleId = useDialogTitleId();
  // Goes from false to true and not back: a bad rating can't be turned into a good one in the same
  // dialog.
  const [isBad, setIsBad] = useState(false);
  const [isNoteOpen, setIsNoteOpen] = useState(false);
  const reasons = useRef<HTMLDivElement>(null);
  // The pressed thumb has gone, and the keyboard goes on here.
  useEffect(() => {
    // Removing the focused thumb would leave the focus on the page's body. The group has a
    // `tabIndex` of -1, so it can be focused from here without being a Tab stop itself, and the
    // next Tab reaches the first reason.
    if (isBad) reasons.current?.focus();
  }, [isBad]);

  function rateBad() {
    // Nothing is reported yet. The rating is sent with its reason, and whoever closes the dialog
    // before choosing one sends no rating. A second click merely sets the same state again, so
    // this needs no guard against repeats.
    setIsBad(true);
    onBadRating();
  }

  return (
    <div className={styles.rating}>
      <header className={styles.header}>
        <h2 id={titleId} className={styles.title}>
          {t(isBad ? k.callRating_dialog_badRating_headline : k.callRating_dialog_headline)}
        </h2>
        {!isBad && (
          <div className={styles.thumbs}>
            <Button
              buttonType={ButtonType.QUIET}
              onClick={ignoreRepeatClick(() =>
                onSubmit({ value: 'good', reason: CallRatingReason.NO_REASON }),
              )}
            >
              👍
            </Button>
            <Button buttonType={ButtonType.QUIET} onClick={rateBad}>
              👎
            </Button>
          </div>
        )}
        <IconButton
          icon={<Icons.Close size={16} />}
          ariaLabel={t(k.global_button_close_label)}
          buttonType={ButtonType.QUIET}
          buttonSize={ButtonSize.MICRO}
          onClick={onClose}
        />
      </header>
      {isBad && (
        // biome-ignore lint/a11y/useSemanticElements: a fieldset would need a legend beside the dialog's title.
        <div ref={reasons} role="group" tabIndex={-1} aria-labelledby={titleId} className={styles.reasons}>
          {REASONS.map(([reason, label]) => {
            // "Other" opens the note and submits nothing by itself; the remaining reasons submit
            // at once. It stays pressed while the note is open, and another reason can still be
            // chosen instead, in which case the note's text is dropped.
            const isNote = reason === CallRatingReason.OTHER;
            return (
              <Button
                key={reason}
                buttonSize={ButtonSize.SMALL}
                aria-pressed={isNote ? isNoteOpen : undefined}
                className={isNote && isNoteOpen ? styles.chosen : undefined}
                // The reasons appear under the pointer that has just pressed the thumb.
                onClick={ignoreRepeatClick(() =>
                  isNote ? setIsNoteOpen(true) : onSubmit({ value: 'bad', reason }),
                )}
              >
                {t(label)}
              </Button>
            );
          })}
        </div>
      )}
      {isNoteOpen && (
        <RatingNote onSubmit={(note) => onSubmit({ value: 'bad', reason: CallRatingReason.OTHER, note })} />
      )}
    </div>
  );
}

function RatingNote({ onSubmit }: { onSubmit: (note: string) => void }) {
  // May stay empty: submitting then passes '', and the report goes out without a text for the
  // reason.
  const [note, setNote] = useState('');
  return (
    <div className={styles.note}>
      <TextArea
        autoFocus
        label={t(k.callRating_dialog_other_button_label)}
        maxLength={MAXIMUM_NOTE_LENGTH}
        value={note}
        onChange={setNote}
      />
      <Button buttonType={ButtonType.PRIMARY} onClick={ignoreRepeatClick(() => onSubmit(note))}>
        {t(k.callRating_dialog_other_submit_button_label)}
      </Button>
    </div>
  );
}
