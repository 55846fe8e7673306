import clsx from 'clsx';
import type { ReactNode } from 'react';
import styles from './FieldFrame.module.css';
import { FormError } from './FormError';

type FieldFrameProps = {
  fieldId: string;
  label?: string;
  /** Shown behind the label, for the eye only. */
  requiredMark?: string | false;
  disabled?: boolean;
  errorId?: string;
  errorText?: string;
  className?: string;
  children: ReactNode;
};

/** What text fields share: the label above and the error below. */
export const FieldFrame = (props: FieldFrameProps) => (
  <div className={clsx(styles.field, props.disabled && styles.disabled, props.className)}>
    {props.label && (
      <label htmlFor={props.fieldId} className={styles.label}>
        {props.label}
        {props.requiredMark && (
          <span aria-hidden="true" className={styles.required}>
            {props.requiredMark}
          </span>
        )}
      </label>
    )}
    {props.children}
    {props.errorText && <FormError id={props.errorId}>{props.errorText}</FormError>}
  </div>
);
