/*
 * Renders a text button in the chosen look and size. While it is loading or disabled, getBusyProps
 * swaps the click handler for one that swallows clicks, and the button stays focusable. Loading
 * also hides the content from screen readers and adds a spinner.
 */
import clsx from 'clsx';
import type { ComponentPropsWithRef } from 'react';
import { Spinner } from '../spinner/Spinner';
import styles from './Button.module.css';
import { getBusyProps, getLoadingLabel, getSpinnerSize } from './busyButton';
import { ButtonSize, ButtonType } from './buttonTypes';
import { nodeText } from './nodeText';

type ButtonProps = ComponentPropsWithRef<'button'> & {
  buttonType?: ButtonType;
  buttonSize?: ButtonSize;
  critical?: boolean;
  loading?: boolean;
  dataTestId?: string;
};

/**
 * The order of the spreads matters: callers may replace the type "button", for instance with
 * "submit", but not the busy props, which come later.
 */
export function Button({
  buttonType = ButtonType.DEFAULT,
  buttonSize = ButtonSize.MEDIUM,
  critical = false,
  loading = false,
  disabled = false,
  onClick,
  className,
  children,
  dataTestId,
  'aria-label': ariaLabel,
  ...attributes
}: ButtonProps) {
  // Used only while loading, when the hidden content can no longer name the button.
  const label = ariaLabel ?? nodeText(children);
  return (
    <button
      type="button"
      {...attributes}
      {...getBusyProps(loading || disabled, onClick)}
      aria-label={loading ? getLoadingLabel(label) : ariaLabel}
      data-button={dataTestId}
      className={clsx(
        styles.button,
        styles[buttonType],
        styles[buttonSize],
        critical && styles.critical,
        disabled && !loading && styles.disabled,
        className,
      )}
    >
      <span className={styles.content} aria-hidden={loading || undefined} data-loading={loading || undefined}>
        {children}
      </span>
      {loading && <Spinner className={styles.spinner} size={getSpinnerSize(buttonSize)} />}
    </button>
  );
}
