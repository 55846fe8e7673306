import clsx from 'clsx';
import { type ComponentPropsWithRef, useId, useState } from 'react';
import { k, t } from '@/i18n';
import { SolidIcons } from '@/renderer/assets/icons';
import styles from './TextInput.module.css';

export type TextInputProps = Omit<ComponentPropsWithRef<'input'>, 'onChange' | 'value'> & {
  value: string | number;
  onChange: (text: string) => void;
  label?: string;
  ariaLabel?: string;
  errorMessage?: string;
  error?: boolean;
  dataTestId?: string;
};

export function TextInput({
  id,
  value,
  onChange,
  errorMessage,
  error = false,
  disabled = false,
  type = 'text',
  required,
  label,
  ariaLabel,
  dataTestId,
  className,
  ...attributes
}: TextInputProps) {
  const generatedId = useId();
  const inputId = id ?? generatedId;
  const errorId = `${inputId}-error`;
  const [validationMessage, setValidationMessage] = useState('');
  const errorText = errorMessage || validationMessage;

  return (
    <div className={clsx(styles.field, disabled && styles.disabled, className)}>
      {label && (
        <label htmlFor={inputId} className={styles.label}>
          {label}
          {required && (
            <span aria-hidden="true" className={styles.required}>
              {t(k.global_input_label_required)}
            </span>
          )}
        </label>
      )}
      <input
        {...attributes}
        id={inputId}
        type={type}
        value={value}
        required={required}
        // Not disabled natively, so that the text can still be selected and copied.
        readOnly={disabled || attributes.readOnly}
        aria-disabled={disabled || undefined}
        aria-label={label ? undefined : ariaLabel}
        aria-invalid={!!errorText || error || undefined}
        aria-describedby={errorText ? errorId : attributes['aria-describedby']}
        data-input={dataTestId}
        className={styles.input}
        onChange={(event) => {
          setValidationMessage('');
          onChange(event.target.value);
        }}
        onInvalid={(event) => {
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
