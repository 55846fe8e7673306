import clsx from 'clsx';
import { type ComponentPropsWithRef, useId } from 'react';
import { k, t } from '@/i18n';
import { FieldFrame } from './FieldFrame';
import styles from './textField.module.css';
import { useFieldError } from './useFieldError';

type TextInputProps = Omit<ComponentPropsWithRef<'input'>, 'onChange' | 'value'> & {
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
  const fieldId = id ?? generatedId;
  const { errorText, errorId, clearError, onInvalid } = useFieldError(fieldId, errorMessage);

  return (
    <FieldFrame
      fieldId={fieldId}
      label={label}
      requiredMark={required && t(k.global_input_label_required)}
      disabled={disabled}
      errorId={errorId}
      errorText={errorText}
      className={className}
    >
      <input
        {...attributes}
        id={fieldId}
        type={type}
        value={value}
        required={required}
        // Not disabled natively, so that the text can still be selected and copied.
        readOnly={disabled || attributes.readOnly}
        aria-disabled={disabled || undefined}
        aria-label={label ? undefined : ariaLabel}
        aria-invalid={!!errorText || error || undefined}
        aria-describedby={errorId ?? attributes['aria-describedby']}
        data-input={dataTestId}
        className={clsx(styles.text, styles.input)}
        onChange={(event) => {
          clearError();
          onChange(event.target.value);
        }}
        onInvalid={onInvalid}
      />
    </FieldFrame>
  );
}
