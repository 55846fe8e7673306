/*
 * Renders a single-line field: useTextField divides the props, FieldFrame gets the label and
 * error, and the input gets the rest. A value may be a number, but onChange hands back a string.
 */
import clsx from 'clsx';
import type { ComponentPropsWithRef } from 'react';
import { k, t } from '@/i18n';
import { FieldFrame } from './FieldFrame';
import styles from './textField.module.css';
import { type TextFieldProps, useTextField } from './useTextField';

type TextInputProps = Omit<ComponentPropsWithRef<'input'>, 'onChange' | 'value'> &
  TextFieldProps & { value: string | number; error?: boolean; dataTestId?: string };

/**
 * error marks the input as invalid without showing a message; when it is false, the hook's own
 * verdict still counts.
 */
export function TextInput({ error, type = 'text', dataTestId, ...props }: TextInputProps) {
  const { frame, element } = useTextField(props);
  return (
    <FieldFrame {...frame} requiredMark={props.required && t(k.global_input_label_required)}>
      <input
        {...element}
        type={type}
        aria-invalid={error || element['aria-invalid']}
        data-input={dataTestId}
        className={clsx(styles.text, styles.input)}
      />
    </FieldFrame>
  );
}
