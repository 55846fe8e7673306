/*
 * Offers radios in two looks, a labelled row and a picture card, on top of Base UI. The group
 * holds the picked value and passes it down through Base UI's context, so an item states just its
 * own `value` and has to stand inside a group. Both looks share one button component.
 */
import { Radio } from '@base-ui/react/radio';
import { RadioGroup as RadioGroupPrimitive } from '@base-ui/react/radio-group';
import clsx from 'clsx';
import { type ReactNode, useId } from 'react';
import styles from './RadioGroup.module.css';

type RadioGroupProps<Value> = {
  value: Value;
  onValueChange: (value: Value) => void;
  ariaLabel: string;
  /** `RadioGroupItem`s or `RadioCard`s. */
  children: ReactNode;
  className?: string;
};

/** A wrapping row of radios. A pick that the owner doesn't store leaves the old one checked. */
export function RadioGroup<Value extends string>({
  value,
  onValueChange,
  ariaLabel,
  children,
  className,
}: RadioGroupProps<Value>) {
  return (
    <RadioGroupPrimitive
      value={value}
      onValueChange={(picked) => onValueChange(picked)}
      aria-label={ariaLabel}
      className={clsx(styles.group, className)}
    >
      {children}
    </RadioGroupPrimitive>
  );
}

type RadioGroupItemProps = { value: string; label: ReactNode; description?: string; disabled?: boolean };

export function RadioGroupItem({ value, label, description, disabled = false }: RadioGroupItemProps) {
  // Ties the button, its label and its description together. Being generated, it stays unique even
  // where two groups offer the same value.
  const id = useId();
  // `aria-describedby` is left out when there is no description, as it would otherwise name an
  // element that doesn't exist.
  return (
    <div className={clsx(styles.item, disabled && styles.disabled)}>
      <RadioButton
        id={id}
        value={value}
        disabled={disabled}
        aria-labelledby={`${id}-label`}
        aria-describedby={description ? `${id}-description` : undefined}
      />
      <label id={`${id}-label`} htmlFor={id}>
        {label}
      </label>
      {description && (
        <div id={`${id}-description`} className={styles.description}>
          {description}
        </div>
      )}
    </div>
  );
}

type RadioCardProps = {
  value: string;
  label: string;
  image: string;
  size?: 'small' | 'medium';
  /** The theme of the picture where the radio stands on it. */
  theme?: 'light' | 'dark';
};

/**
 * The whole card is a label, so a click on the picture picks the radio too. The image has an empty
 * `alt` because the text beneath it already says the same.
 */
export function RadioCard({ value, label, image, size = 'small', theme }: RadioCardProps) {
  const id = useId();
  return (
    <label htmlFor={id} className={styles.card}>
      <span className={clsx(styles.picture, styles[size])}>
        <img src={image} alt="" />
        <RadioButton id={id} value={value} aria-label={label} data-theme={theme} />
      </span>
      {label}
    </label>
  );
}

/**
 * `nativeButton` tells Base UI that `render` yields a real button, so the two must change
 * together. `keepMounted` leaves the dot in the DOM while unchecked, where styles can still reach
 * it. `className` is omitted from the props because the one set here would replace it.
 */
const RadioButton = (props: Omit<Radio.Root.Props, 'className'>) => (
  <Radio.Root {...props} className={styles.radio} nativeButton render={<button type="button" />}>
    <Radio.Indicator className={styles.dot} keepMounted />
  </Radio.Root>
);
