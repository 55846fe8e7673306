import { Switch as SwitchPrimitive } from '@base-ui/react/switch';
import clsx from 'clsx';
import { memo, type ReactNode, useId } from 'react';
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
  const generatedId = useId();
  const controlId = id ?? generatedId;
  const labelId = `${generatedId}-label`;
  const sublineId = `${generatedId}-subline`;
  const control = (
    <SwitchPrimitive.Root
      {...(label ? { 'aria-labelledby': labelId, 'aria-describedby': subline ? sublineId : undefined } : {})}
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
  if (!label) return control;
  return (
    <div className={clsx(styles.container, disabled && styles.disabled)}>
      {control}
      <label id={labelId} htmlFor={controlId}>
        {label}
      </label>
      {subline && (
        <div id={sublineId} className={styles.subline}>
          {subline}
        </div>
      )}
    </div>
  );
});
