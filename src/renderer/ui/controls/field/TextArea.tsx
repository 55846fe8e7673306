/*
 * Renders a multi-line text field by joining useTextField, which splits the props and keeps the
 * error, with FieldFrame, which shows label and error around the textarea.
 */
import clsx from 'clsx';
import type { ComponentPropsWithRef } from 'react';
import { FieldFrame } from './FieldFrame';
import styles from './textField.module.css';
import { type TextFieldProps, useTextField } from './useTextField';

type TextAreaProps = Omit<ComponentPropsWithRef<'textarea'>, 'onChange' | 'value'> &
  TextFieldProps & { value: string; dataTestId?: string };

/**
 * dataTestId is taken out first, because the hook passes props it does not know on to the element.
 */
export function TextArea({ dataTestId, ...props }: TextAreaProps) {
  const { frame, element } = useTextField(props);
  return (
    <FieldFrame {...frame} requiredMark={props.required && '*'}>
      <textarea
        {...element}
        aria-required={props.required}
        data-textarea={dataTestId}
        className={clsx(styles.text, styles.area)}
      />
    </FieldFrame>
  );
}
