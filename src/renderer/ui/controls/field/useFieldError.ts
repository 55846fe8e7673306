import { type FormEvent, useState } from 'react';

type Field = HTMLInputElement | HTMLTextAreaElement;

/** The caller's error, else what the browser's own check says, which typing clears. */
export function useFieldError(fieldId: string, errorMessage?: string) {
  const [validationMessage, setValidationMessage] = useState('');
  const errorText = errorMessage || validationMessage;
  return {
    errorText,
    errorId: errorText ? `${fieldId}-error` : undefined,
    clearError: () => setValidationMessage(''),
    /** Takes the place of the browser's error bubble. */
    onInvalid: (event: FormEvent<Field>) => {
      event.preventDefault();
      setValidationMessage(event.currentTarget.validationMessage);
    },
  };
}
