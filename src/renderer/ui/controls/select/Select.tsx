/*
 * A select built from Base UI parts. The root keeps the value and the open state, and the trigger
 * and the list are passed to it as children, reached as `Select.Trigger` and `Select.List`. The
 * trigger doesn't look up the chosen item itself: the caller gives it the text to show and has to
 * keep that in step with the value.
 */
import { Select as SelectPrimitive } from '@base-ui/react/select';
import clsx from 'clsx';
import { type ReactNode, useId } from 'react';
import { SolidIcons } from '@/renderer/assets/icons';
import styles from './Select.module.css';
import { SelectList } from './SelectList';

type SelectProps = {
  /**
   * Null means that nothing is chosen and the owner still controls the value; undefined leaves the
   * choice to the root, which then starts from `defaultValue`.
   */
  value?: string | null;
  defaultValue?: string;
  /**
   * Never called with null: the root drops an emptied selection before it gets here.
   */
  onChange: (value: string) => void;
  disabled?: boolean;
  children: ReactNode;
};

/** Chooses one of a few things. */
export const Select = ({ value, defaultValue, onChange, disabled = false, children }: SelectProps) => (
  <SelectPrimitive.Root
    value={value}
    defaultValue={defaultValue}
    onValueChange={(chosen: string | null) => chosen !== null && onChange(chosen)}
    disabled={disabled}
    highlightItemOnHover={false}
    modal={false}
  >
    {children}
  </SelectPrimitive.Root>
);

type SelectTriggerProps = {
  /** What is chosen; without it the placeholder shows. */
  children?: ReactNode;
  icon?: ReactNode;
  label?: string;
  ariaLabel?: string;
  placeholder?: string;
  required?: boolean;
  id?: string;
  className?: string;
};

function SelectTrigger({
  children,
  icon,
  label,
  ariaLabel,
  placeholder,
  required,
  id,
  className,
}: SelectTriggerProps) {
  // Called even when an `id` is given, since hooks must run on every render.
  const generatedId = useId();
  const triggerId = id ?? generatedId;
  const labelId = `${triggerId}-label`;
  // A visible label names the trigger and `ariaLabel` is then ignored. The asterisk is hidden from
  // screen readers, which learn of the requirement through `aria-required`.
  return (
    <div className={styles.field}>
      {label && (
        <label id={labelId} htmlFor={triggerId} className={styles.label}>
          {label}
          {required && <span aria-hidden="true"> *</span>}
        </label>
      )}
      <SelectPrimitive.Trigger
        id={triggerId}
        data-select-trigger=""
        aria-label={label ? undefined : ariaLabel}
        aria-labelledby={label ? labelId : undefined}
        aria-required={required}
        className={clsx(styles.trigger, className)}
      >
        {icon}
        {children ? (
          <span className={styles.value}>{children}</span>
        ) : (
          <span className={clsx(styles.value, styles.placeholder)}>{placeholder}</span>
        )}
        <SolidIcons.Expand size={20} className={styles.caret} />
      </SelectPrimitive.Trigger>
    </div>
  );
}

Select.Trigger = SelectTrigger;
Select.List = SelectList;
