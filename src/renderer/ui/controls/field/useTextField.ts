import { type ChangeEvent, type FormEvent, useId, useState } from 'react';

type Field = HTMLInputElement | HTMLTextAreaElement;

export type TextFieldProps = {
  onChange: (text: string) => void;
  label?: string;
  ariaLabel?: string;
  errorMessage?: string;
};

type Attributes = {
  id?: string;
  className?: string;
  disabled?: boolean;
  readOnly?: boolean;
  'aria-describedby'?: string;
};

/**
 * Divides a text field's props between its frame and its element. The error is the caller's, else what the browser's
 * own check says, which typing clears.
 */
export function useTextField<Props extends TextFieldProps & Attributes>({
  id,
  onChange,
  label,
  ariaLabel,
  errorMessage,
  disabled = false,
  className,
  ...attributes
}: Props) {
  const generatedId = useId();
  const [validationMessage, setValidationMessage] = useState('');
  const fieldId = id ?? generatedId;
  const errorText = errorMessage || validationMessage;
  const errorId = errorText ? `${fieldId}-error` : undefined;
  return {
    frame: { fieldId, label, disabled, errorId, errorText, className },
    element: {
      ...attributes,
      id: fieldId,
      // Not disabled natively, so that the text can still be selected and copied.
      readOnly: disabled || attributes.readOnly,
      'aria-disabled': disabled || undefined,
      'aria-label': label ? undefined : ariaLabel,
      'aria-invalid': !!errorText || undefined,
      'aria-describedby': errorId ?? attributes['aria-describedby'],
      onChange(event: ChangeEvent<Field>) {
        setValidationMessage('');
        onChange(event.target.value);
      },
      /** Takes the place of the browser's error bubble. */
      onInvalid(event: FormEvent<Field>) {
        event.preventDefault();
        setValidationMessage(event.currentTarget.validationMessage);
      },
    },
  };
}
