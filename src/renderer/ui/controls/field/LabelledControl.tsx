import clsx from 'clsx';
import type { ComponentPropsWithoutRef, ReactNode } from 'react';
import styles from './LabelledControl.module.css';

type LabelledControlProps = Omit<ComponentPropsWithoutRef<'div'>, 'children'> & {
  control: ReactNode;
  controlId: string;
  /** The label and the subline get it with an ending of their own. */
  baseId: string;
  label: ReactNode;
  subline?: ReactNode;
  disabled: boolean;
};

/** A switch or checkbox with its label beside it and an explanation below. */
export const LabelledControl = ({
  control,
  controlId,
  baseId,
  label,
  subline,
  disabled,
  className,
  ...attributes
}: LabelledControlProps) => (
  <div {...attributes} className={clsx(styles.container, disabled && styles.disabled, className)}>
    {control}
    <label id={`${baseId}-label`} htmlFor={controlId}>
      {label}
    </label>
    {subline && (
      <div id={`${baseId}-subline`} className={styles.subline}>
        {subline}
      </div>
    )}
  </div>
);
