/*
 * Renders a controlled checkbox: a click only reports the wanted state through onCheckedChange,
 * and the tick changes once the caller passes a new checked. With a label, the control is handed
 * to LabelledControl, which places the texts around it.
 */
import { Checkbox as CheckboxPrimitive } from '@base-ui/react/checkbox';
import { type ComponentPropsWithoutRef, type ReactNode, useId } from 'react';
import { Icons } from '@/renderer/assets/icons';
import { LabelledControl } from '../field/LabelledControl';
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
  ...attributes
}: CheckboxProps) {
  const generatedId = useId();
  // A caller's id names the control alone. The subline's id is built from generatedId, in
  // LabelledControl as well as here, so both must keep the same ending for aria-describedby to
  // find it.
  const controlId = id ?? generatedId;
  const control = (
    <CheckboxPrimitive.Root
      id={controlId}
      data-checkbox={controlId}
      className={styles.control}
      checked={checked}
      onCheckedChange={(isChecked) => onCheckedChange(isChecked)}
      disabled={disabled}
      aria-describedby={label && subline ? `${generatedId}-subline` : undefined}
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
    <LabelledControl
      {...attributes}
      control={control}
      controlId={controlId}
      baseId={generatedId}
      label={label}
      subline={subline}
      disabled={disabled}
    />
  );
}
