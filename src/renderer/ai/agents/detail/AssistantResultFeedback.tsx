/*
 * Asks whether the summary was good and passes the answer to onSend. A single state decides what
 * is shown: with an undefined comment the two thumbs, with a string, even an empty one, the
 * comment form. Thumbs up sends at once, thumbs down only opens the form.
 */
import { type FormEvent, useState } from 'react';
import { k, t } from '@/i18n';
import { SolidIcons } from '@/renderer/assets/icons';
import type { AssistantFeedback } from '@/renderer/data';
import { Button, ButtonSize, ButtonType, TextInput } from '@/renderer/ui';
import styles from './AssistantResultDetails.module.css';

type AssistantResultFeedbackProps = {
  /**
   * Owned by the parent, so it is also true while another write for the same result is running.
   */
  isBusy: boolean;
  /** Tells whether the feedback arrived. */
  onSend: (feedback: AssistantFeedback) => Promise<boolean>;
};

export function AssistantResultFeedback({ isBusy, onSend }: AssistantResultFeedbackProps) {
  // Absent until the user finds the summary bad.
  const [comment, setComment] = useState<string>();
  const prompt = t(k.callAssistant_feedback_placeholder_comment);

  // Without preventDefault the browser would submit the form itself and load a page.
  async function sendComment(event: FormEvent) {
    event.preventDefault();
    // Only a success leads back to the thumbs; after a failure the typed text stays. A comment
    // left blank is sent as an empty string, whereas thumbs up sends null.
    if (!isBusy && (await onSend({ rating: 0, comment: comment ?? '' }))) setComment(undefined);
  }

  // Going back sets the comment to undefined and so drops what was typed.
  return (
    <div className={styles.feedback}>
      <p>{t(k.callAssistant_feedback_text_helpUsImproveExperience)}</p>
      {comment === undefined ? (
        <div className={styles.choices}>
          <Button
            buttonSize={ButtonSize.SMALL}
            disabled={isBusy}
            onClick={() => onSend({ rating: 1, comment: null })}
          >
            <SolidIcons.ThumbUp size={16} />
            {t(k.callAssistant_feedback_button_good_label)}
          </Button>
          <Button buttonSize={ButtonSize.SMALL} disabled={isBusy} onClick={() => setComment('')}>
            <SolidIcons.ThumbDown size={16} />
            {t(k.callAssistant_feedback_button_bad_label)}
          </Button>
        </div>
      ) : (
        <form className={styles.choices} onSubmit={sendComment}>
          <TextInput
            ariaLabel={prompt}
            placeholder={prompt}
            className={styles.comment}
            value={comment}
            autoFocus
            disabled={isBusy}
            onChange={setComment}
          />
          <Button buttonSize={ButtonSize.SMALL} disabled={isBusy} onClick={() => setComment(undefined)}>
            {t(k.global_button_goBack_alt)}
          </Button>
          <Button
            type="submit"
            buttonType={ButtonType.PRIMARY}
            buttonSize={ButtonSize.SMALL}
            disabled={isBusy}
          >
            {t(k.feedback_button_sendFeedback_label)}
          </Button>
        </form>
      )}
    </div>
  );
}
