/*
 * A controlled text area with a label and an error line, which the caller and the browser's
 * validation share. An invalid event stores the browser's message in state, and the next edit
 * clears it. While the caller passes a message of its own, that one is shown instead.
 */
import clsx from 'clsx';
import { type ComponentPropsWithRef, useId, useState } from 'react';
import { SolidIcons } from '@/renderer/assets/icons';
import styles from './TextArea.module.css';

export type TextAreaProps = Omit<ComponentPropsWithRef<'textarea'>, 'onChange' | 'value'> & {
  value: string;
  onChange: (text: string) => void;
  label?: string;
  /**
   * Used only without a `label`, which names the field otherwise.
   */
  ariaLabel?: string;
  errorMessage?: string;
  dataTestId?: string;
};

export function TextArea({
  id,
  value,
  onChange,
  errorMessage,
  disabled = false,
  required,
  label,
  ariaLabel,
  className,
  dataTestId,
  ...attributes
}: TextAreaProps) {
  const generatedId = useId();
  // Label and error text refer to the field by this id, so it has to be there even when the caller
  // gives none.
  const fieldId = id ?? generatedId;
  const errorId = `${fieldId}-error`;
  const [validationMessage, setValidationMessage] = useState('');
  // With `||`, an empty `errorMessage` still lets the browser's message through.
  const errorText = errorMessage || validationMessage;

  return (
    <div className={clsx(styles.field, disabled && styles.disabled, className)}>
      {label && (
        <label htmlFor={fieldId} className={styles.label}>
          {label}
          {required && <span aria-hidden="true">*</span>}
        </label>
      )}
      <textarea
        {...attributes}
        id={fieldId}
        value={value}
        required={required}
        // Not disabled natively, so that the text can still be reached and copied.
        readOnly={disabled || attributes.readOnly}
        aria-disabled={disabled || undefined}
        aria-required={required}
        aria-label={label ? undefined : ariaLabel}
        aria-invalid={!!errorText || undefined}
        aria-describedby={errorText ? errorId : attributes['aria-describedby']}
        data-textarea={dataTestId}
        className={styles.input}
        onChange={(event) => {
          // The stored message would otherwise stay after the text has become valid. The next
          // validation sets it again if need be.
          setValidationMessage('');
          onChange(event.target.value);
        }}
        onInvalid={(event) => {
          // Keeps the browser's own bubble away, as the message appears below the field. The form
          // still isn't submitted.
          event.preventDefault();
          setValidationMessage(event.currentTarget.validationMessage);
        }}
      />
      {errorText && (
        <div id={errorId} role="alert" className={styles.error}>
          <SolidIcons.FormError size={16} />
          {errorText}
        </div>
      )}
    </div>
  );
}
