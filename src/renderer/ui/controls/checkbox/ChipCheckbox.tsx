/*
 * Puts a real checkbox, visually hidden by its class, inside a label, so a click anywhere on the
 * chip toggles it. The caller owns isActive; onChange only reports the state asked for.
 */
import type { ReactNode } from 'react';
import styles from './ChipCheckbox.module.css';

type ChipCheckboxProps = {
  icon?: ReactNode;
  isActive: boolean;
  labelText: string;
  disabled?: boolean;
  onChange: (isActive: boolean) => void;
};

export function ChipCheckbox({ icon, isActive, labelText, disabled, onChange }: ChipCheckboxProps) {
  return (
    <label className={styles.chip}>
      <input
        type="checkbox"
        className="sr-only"
        checked={isActive}
        disabled={disabled}
        onChange={(event) => onChange(event.target.checked)}
      />
      {icon}
      {labelText}
    </label>
  );
}
