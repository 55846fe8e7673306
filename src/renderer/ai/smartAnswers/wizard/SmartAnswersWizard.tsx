/*
 * Shows the interview of the wizard in a dialog, one question at a time, with options to tick and
 * a field for free text. The state and the requests live in useInterview; the components here draw
 * what it returns and pass ticks, text and clicks back to it. What the hook leaves undefined
 * decides the buttons: without a next step the main button is disabled, and without a previous one
 * the other button cancels. When a set has been made, its detail page opens in the settings.
 */
import clsx from 'clsx';
import { useEffect, useRef } from 'react';
import { k, t } from '@/i18n';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { showDialog, useAppDispatch } from '@/renderer/store';
import {
  Button,
  ButtonSize,
  ButtonType,
  Checkbox,
  CloseButton,
  DialogShell,
  TextArea,
  useDialogTitleId,
} from '@/renderer/ui';
import { setSubPath } from '../questionSets';
import styles from './SmartAnswersWizard.module.css';
import { SMART_ANSWERS_WIZARD_MAX_STEPS, useInterview } from './useInterview';

/**
 * Handed to the text field as its maximum length.
 */
const MAX_TEXT_LENGTH = 150;

export function SmartAnswersWizard({ onClose }: { onClose: () => void }) {
  // Both ways out end here, so the reason is reported before the dialog is closed. Leaving for the
  // finished set does not pass through here and is not counted as a cancellation.
  function cancel(reason: 'close' | 'manual') {
    amplitudeTrack({ name: 'SmartAnswers Wizard Dialog Closed', properties: { cancel_reason: reason } });
    onClose();
  }
  return (
    <DialogShell type="wizard" animatingOut={false} onClose={() => cancel('close')}>
      <Interview onCancel={cancel} />
    </DialogShell>
  );
}

function Interview({ onCancel }: { onCancel: (reason: 'close' | 'manual') => void }) {
  const dispatch = useAppDispatch();
  const titleId = useDialogTitleId();
  // Called with the id of the new set once it is stored. The dialog that is shown then is the
  // settings page of that set.
  const interview = useInterview((setId) =>
    dispatch(showDialog({ type: 'settings', subPath: setSubPath(setId), params: { wizard: 'false' } })),
  );
  const { step, selectedOptions, isLoading, answer, next, back } = interview;
  // A request under way counts as one step more. The first question shows 1/4, so 25%, and 50%
  // while its answer is sent; on the fourth, 5/4 is cut to 1 so that the bar stays within its
  // frame.
  const progress = Math.min(1, (interview.stepNumber + (isLoading ? 1 : 0)) / SMART_ANSWERS_WIZARD_MAX_STEPS);

  // The keyboard goes on at each new question, and a screen reader reads it out.
  const question = useRef<HTMLHeadingElement>(null);
  // Ticking and typing keep the same step object, so the focus moves only when another question
  // appears, also on going back. The heading can take it because of its tabIndex of -1. The void
  // keeps the effect from returning a value, which React would take for a clean-up.
  useEffect(() => void (step && question.current?.focus()), [step]);

  // Builds a new list each time: a ticked option goes to the end, so the answer holds the options
  // in the order in which they were ticked. Ticking B and then A gives [B, A].
  const tick = (option: string, isTicked: boolean) =>
    answer({
      selectedOptions: isTicked
        ? [...selectedOptions, option]
        : selectedOptions.filter((other) => other !== option),
    });

  // While a request runs, the options, the text and both footer buttons are disabled, but the
  // close button still works. An answer that was turned down puts its notice in front of the
  // question, inside the live heading, so that it is read out too.
  return (
    <div className={clsx(styles.wizard, isLoading && styles.loading)} aria-busy={isLoading}>
      <h2 id={titleId} className="sr-only">
        {t(k.dialog_smartAnswersWizard_ariaLabel)}
      </h2>
      <div className={styles.dots}>
        <span />
        <span />
        <span />
      </div>
      <div className={styles.content}>
        <div className={styles.progress}>
          <div style={{ width: `${progress * 100}%` }} />
        </div>
        <h3 ref={question} tabIndex={-1} aria-live="polite" className={styles.question}>
          {interview.isInvalid && `${t(k.aiFeatures_smartAnswers_settings_wizard_invalid)} `}
          {step.question}
        </h3>
        <fieldset className={styles.options}>
          <legend>{t(k.aiFeatures_smartAnswers_settings_wizard_checkbox_title)}</legend>
          {step.questionOptions.map((option) => (
            <Checkbox
              key={option}
              label={option}
              checked={selectedOptions.includes(option)}
              disabled={isLoading}
              onCheckedChange={(isTicked) => tick(option, isTicked)}
            />
          ))}
        </fieldset>
        <TextArea
          label={t(k.aiFeatures_smartAnswers_settings_wizard_textarea_label)}
          placeholder={t(k.aiFeatures_smartAnswers_settings_wizard_textarea_placeholder)}
          maxLength={MAX_TEXT_LENGTH}
          value={interview.text}
          disabled={isLoading}
          onChange={(text) => answer({ text })}
        />
        <footer className={styles.footer}>
          <Button
            buttonSize={ButtonSize.SMALL}
            className={back ? undefined : styles.manual}
            disabled={isLoading}
            onClick={back ?? (() => onCancel('manual'))}
          >
            {t(
              back
                ? k.aiFeatures_smartAnswers_settings_wizard_button_back
                : k.aiFeatures_smartAnswers_settings_wizard_button_secondary,
            )}
          </Button>
          <Button
            buttonType={ButtonType.PRIMARY}
            buttonSize={ButtonSize.SMALL}
            disabled={!next}
            onClick={next}
          >
            {t(
              interview.isLastStep
                ? k.aiFeatures_smartAnswers_settings_wizard_button_primary_finish
                : k.aiFeatures_smartAnswers_settings_wizard_button_primary_next,
            )}
          </Button>
        </footer>
      </div>
      <div className={styles.close}>
        <CloseButton onClick={() => onCancel('close')} />
      </div>
    </div>
  );
}
