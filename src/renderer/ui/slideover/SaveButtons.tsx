/*
 * Draws the two buttons that end a form. Save has no click handler: it relies on standing inside a
 * form, whose submit handler does the saving. The hints only show Escape and Enter and do not
 * listen for them.
 */
import { k, t } from '@/i18n';
import { Keys } from '@/renderer/core/shortcuts';
import { Button } from '../controls/button/Button';
import { ButtonType } from '../controls/button/buttonTypes';
import { ButtonKeyHint } from '../shortcuts/ButtonKeyHint';
import styles from './SaveButtons.module.css';

/**
 * The two flags are independent: each puts only its own button into the loading state.
 */
type SaveButtonsProps = { isSaving?: boolean; isCancelBusy?: boolean; onCancel: () => void };

/** The footer of a form in the slide-over: Cancel, and Save, which submits the form. */
export const SaveButtons = ({ isSaving, isCancelBusy, onCancel }: SaveButtonsProps) => (
  <div className={styles.buttons}>
    <Button buttonType={ButtonType.QUIET} loading={isCancelBusy} onClick={onCancel}>
      {t(k.global_button_cancel_label)}
      <ButtonKeyHint keyboardKey={Keys.escape} variant="secondary" />
    </Button>
    <Button type="submit" buttonType={ButtonType.PRIMARY} loading={isSaving}>
      {t(k.global_button_save_label)}
      <ButtonKeyHint keyboardKey={Keys.enter} variant="onIntense" />
    </Button>
  </div>
);
