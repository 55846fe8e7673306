import clsx from 'clsx';
import { type ComponentPropsWithRef, useId } from 'react';
import { FieldFrame } from './FieldFrame';
import styles from './textField.module.css';
import { useFieldError } from './useFieldError';

type TextAreaProps = Omit<ComponentPropsWithRef<'textarea'>, 'onChange' | 'value'> & {
  value: string;
  onChange: (text: string) => void;
  label?: string;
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
  const fieldId = id ?? generatedId;
  const { errorText, errorId, clearError, onInvalid } = useFieldError(fieldId, errorMessage);

  return (
    <FieldFrame
      fieldId={fieldId}
      label={label}
      requiredMark={required && '*'}
      disabled={disabled}
      errorId={errorId}
      errorText={errorText}
      className={className}
    >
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
        aria-describedby={errorId ?? attributes['aria-describedby']}
        data-textarea={dataTestId}
        className={clsx(styles.text, styles.area)}
        onChange={(event) => {
          clearError();
          onChange(event.target.value);
        }}
        onInvalid={onInvalid}
      />
    </FieldFrame>
  );
}
