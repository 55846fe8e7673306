/*
 * Renders a controlled switch that reports the wanted state through onChange and moves only when
 * checked changes. With a label it is placed in LabelledControl, which gives the label and subline
 * the ids that the control refers to.
 */
import { Switch as SwitchPrimitive } from '@base-ui/react/switch';
import clsx from 'clsx';
import { memo, type ReactNode, useId } from 'react';
import { LabelledControl } from './LabelledControl';
import styles from './Switch.module.css';

type SwitchProps = Omit<
  SwitchPrimitive.Root.Props,
  'checked' | 'onChange' | 'onCheckedChange' | 'children' | 'className'
> & {
  checked: boolean;
  onChange: (checked: boolean) => void;
  label?: ReactNode;
  subline?: ReactNode;
  className?: string;
};

/**
 * memo compares props one by one by identity, so an onChange or label created anew on each render
 * of the parent makes the switch render again too.
 */
export const Switch = memo(function Switch({
  id,
  checked,
  onChange,
  label,
  subline,
  disabled = false,
  className,
  ...attributes
}: SwitchProps) {
  // Both text ids start with this, even if the caller passes an id for the control.
  const generatedId = useId();
  const controlId = id ?? generatedId;
  const control = (
    <SwitchPrimitive.Root
      aria-labelledby={label ? `${generatedId}-label` : undefined}
      aria-describedby={label && subline ? `${generatedId}-subline` : undefined}
      {...attributes}
      id={controlId}
      data-switch=""
      className={clsx(styles.switch, className)}
      checked={checked}
      onCheckedChange={(isChecked) => onChange(isChecked)}
      disabled={disabled}
      nativeButton
      render={<button type="button" />}
    >
      <SwitchPrimitive.Thumb className={styles.thumb} />
    </SwitchPrimitive.Root>
  );
  // The attributes already sit on the control, so they apply with and without a label.
  if (!label) return control;
  return (
    <LabelledControl
      control={control}
      controlId={controlId}
      baseId={generatedId}
      label={label}
      subline={subline}
      disabled={disabled}
    />
  );
});
