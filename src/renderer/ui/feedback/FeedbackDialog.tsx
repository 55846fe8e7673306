/*
 * Lets the user describe a problem, attach screenshots and logs, and send it all as a report. The
 * form works on a draft that each edit also stores in a map outside the components, so it outlives
 * the dialog but not a reload of the page. Submitting removes the draft and closes the dialog
 * before the sending has finished; if that fails, the draft is put back for the next opening.
 */
import { useState } from 'react';
import { k, t } from '@/i18n';
import { appLogger } from '@/renderer/core/logging';
import { useAccountFeatureFlags, useCurrentUser, useDialogState } from '@/renderer/store';
import { Button } from '../controls/button/Button';
import { ButtonType } from '../controls/button/buttonTypes';
import { CloseButton } from '../controls/button/CloseButton';
import { Checkbox } from '../controls/checkbox/Checkbox';
import { Form } from '../controls/field/Form';
import { TextArea } from '../controls/field/TextArea';
import { DialogShell } from '../dialogs/DialogShell';
import type { DialogViewProps } from '../dialogs/dialogViews';
import { useDialogTitleId } from '../dialogs/useDialogTitleId';
import { NotificationTone } from '../notices/NotificationTone';
import { useSnackbar } from '../notices/SnackbarContext';
import styles from './FeedbackDialog.module.css';
import { type AttachmentItem, FeedbackFileDropzone } from './FeedbackFileDropzone';
import { sendFeedbackReport } from './sendFeedbackReport';

const MINIMUM_LENGTH = 10;

type Draft = { text: string; attachments: AttachmentItem[]; attachLogs: boolean };
/**
 * Shared by all forms that start without a draft, so it must not be changed in place; `edit` makes
 * a copy.
 */
const EMPTY: Draft = { text: '', attachments: [], attachLogs: true };
/** By user, until the report is sent: a shortcut, a link or a call may put something else in the dialog's place. */
const drafts = new Map<string, Draft>();

export function FeedbackDialog({ closeDialog }: DialogViewProps) {
  const { isAnimatingOut } = useDialogState();
  return (
    <DialogShell type="feedback" animatingOut={isAnimatingOut === 'feedback'}>
      <FeedbackForm closeDialog={closeDialog} />
    </DialogShell>
  );
}

function FeedbackForm({ closeDialog }: DialogViewProps) {
  const titleId = useDialogTitleId();
  const sendReport = useSendReport();
  const { id } = useCurrentUser();
  // The map is read at mounting only. A draft put back later by a failed sending shows up when the
  // dialog is opened again.
  const [draft, setDraft] = useState(() => drafts.get(id) ?? EMPTY);
  const [textError, setTextError] = useState<string>();
  const { text, attachments, attachLogs } = draft;

  function edit(changes: Partial<Draft>) {
    // Builds on the draft of the current render, so changes that belong together have to go into
    // one call.
    const edited = { ...draft, ...changes };
    drafts.set(id, edited);
    setDraft(edited);
  }

  function submit() {
    // Counts the text as typed, blanks included: 9 characters are refused and 10 pass. The draft
    // stays stored after a refusal.
    if (text.length < MINIMUM_LENGTH) {
      setTextError(t(k.feedback_notification_minimumCharacters_message, MINIMUM_LENGTH));
      return;
    }
    // Deleted before the sending, so that a dialog opened meanwhile starts empty and doesn't offer
    // the same report twice.
    drafts.delete(id);
    closeDialog();
    void sendReport({ text, screenshots: attachments.map(({ file }) => file), attachLogs }).then((isSent) => {
      // `draft` is still the one that was submitted. It returns only if the user hasn't begun
      // another in the meantime, which would otherwise be overwritten.
      if (!isSent && !drafts.has(id)) drafts.set(id, draft);
    });
  }

  return (
    <Form className={styles.form} onSubmit={submit}>
      <h2 id={titleId} className={styles.title}>
        {t(k.feedbackDialog_title_reportProblem)}
      </h2>
      <div className={styles.fields}>
        <TextArea
          ariaLabel={t(k.feedbackDialog_textArea_describeProblem_label)}
          placeholder={t(k.feedbackDialog_textArea_describeProblem_placeholder)}
          rows={5}
          value={text}
          onChange={(changed) => {
            edit({ text: changed });
            // The message goes with the next change, even if the text is still too short; the
            // length is checked again on submitting.
            setTextError(undefined);
          }}
          errorMessage={textError}
        />
        <FeedbackFileDropzone files={attachments} setFiles={(files) => edit({ attachments: files })} />
      </div>
      <footer className={styles.footer}>
        <Checkbox
          label={t(k.feedbackDialog_checkbox_attachLogs_label)}
          checked={attachLogs}
          onCheckedChange={(checked) => edit({ attachLogs: checked })}
        />
        <Button type="submit" buttonType={ButtonType.PRIMARY}>
          {t(k.feedbackDialog_button_submit_label)}
        </Button>
      </footer>
      <span className={styles.close}>
        <CloseButton onClick={closeDialog} />
      </span>
    </Form>
  );
}

/** Sends in the background and tells the outcome, long after the dialog has closed. */
function useSendReport() {
  const user = useCurrentUser();
  const { hasZelPbx } = useAccountFeatureFlags();
  const { showSnackbar } = useSnackbar();

  // A failed sending resolves to false instead of rejecting, which is why `submit` needs no catch.
  return async (input: Parameters<typeof sendFeedbackReport>[0]) => {
    try {
      // The flag may be something other than a boolean, such as undefined; anything but true is
      // passed as false.
      await sendFeedbackReport(input, user, hasZelPbx === true);
      showSnackbar(t(k.feedback_notification_successfullySentFeedback_message), NotificationTone.SUCCESS);
      return true;
    } catch (error) {
      appLogger.error('Could not send feedback', error);
      showSnackbar(t(k.feedback_notification_errorSendingFeedback_message), NotificationTone.CRITICAL);
      return false;
    }
  };
}
