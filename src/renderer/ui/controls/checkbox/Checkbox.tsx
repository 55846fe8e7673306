import { Checkbox as CheckboxPrimitive } from '@base-ui/react/checkbox';
import clsx from 'clsx';
import { type ComponentPropsWithoutRef, type ReactNode, useId } from 'react';
import { Icons } from '@/renderer/assets/icons';
import styles from './Checkbox.module.css';

type CheckboxProps = Omit<ComponentPropsWithoutRef<'div'>, 'children'> & {
  checked: boolean;
  onCheckedChange: (checked: boolean) => void;
  label?: ReactNode;
  subline?: ReactNode;
  disabled?: boolean;
};

export function Checkbox({
  id,
  checked,
  onCheckedChange,
  label,
  subline,
  disabled = false,
  className,
  ...attributes
}: CheckboxProps) {
  const generatedId = useId();
  const controlId = id ?? generatedId;
  const sublineId = `${generatedId}-subline`;
  const control = (
    <CheckboxPrimitive.Root
      id={controlId}
      data-checkbox={controlId}
      className={styles.control}
      checked={checked}
      onCheckedChange={(isChecked) => onCheckedChange(isChecked)}
      disabled={disabled}
      aria-describedby={label && subline ? sublineId : undefined}
      nativeButton
      render={<button type="button" />}
    >
      <CheckboxPrimitive.Indicator className={styles.tick}>
        <Icons.DesktopCheckboxCheckmark />
      </CheckboxPrimitive.Indicator>
    </CheckboxPrimitive.Root>
  );
  if (!label) return control;
  return (
    <div {...attributes} className={clsx(styles.container, disabled && styles.disabled, className)}>
      {control}
      <label htmlFor={controlId}>{label}</label>
      {subline && (
        <div id={sublineId} className={styles.subline}>
          {subline}
        </div>
      )}
    </div>
  );
}
