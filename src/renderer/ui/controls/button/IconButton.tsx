/*
 * Renders a button that shows only an icon, inside a tooltip that tells what it does. It shares
 * its styles and busy handling with Button: while loading or disabled it keeps the focus and
 * swallows clicks. Loading puts a spinner in place of the icon.
 */
import clsx from 'clsx';
import type { ComponentPropsWithRef, ReactNode } from 'react';
import { Spinner } from '../spinner/Spinner';
import { Tooltip } from '../tooltip/Tooltip';
import styles from './Button.module.css';
import { getBusyProps, getLoadingLabel, getSpinnerSize } from './busyButton';
import { ButtonSize, ButtonType } from './buttonTypes';

/**
 * Children are left out because the icon is the whole content, which is also why ariaLabel is
 * required.
 */
export type IconButtonProps = Omit<ComponentPropsWithRef<'button'>, 'children'> & {
  icon: ReactNode;
  ariaLabel: string;
  buttonType?: ButtonType;
  buttonSize?: ButtonSize;
  critical?: boolean;
  loading?: boolean;
  dataTestId?: string;
  /** False for none; the accessible label when left out. */
  tooltip?: ReactNode;
  /**
   * Covers loading too, since both states count as busy.
   */
  showTooltipOnDisabled?: boolean;
};

/**
 * The test id falls back to the plain label, so it stays the same while loading changes the spoken
 * one.
 */
export function IconButton({
  icon,
  ariaLabel,
  buttonType = ButtonType.DEFAULT,
  buttonSize = ButtonSize.MEDIUM,
  critical = false,
  loading = false,
  disabled = false,
  onClick,
  className,
  dataTestId = ariaLabel,
  tooltip,
  showTooltipOnDisabled = false,
  ...attributes
}: IconButtonProps) {
  const isBusy = loading || disabled;
  // An undefined tooltip falls back to the label, while false also switches the tooltip off. The
  // busy props come after the caller's attributes, so these cannot undo them.
  return (
    <Tooltip
      content={tooltip || ariaLabel}
      placement="bottom"
      offset={4}
      padding={4}
      usePortal
      disabled={tooltip === false || (isBusy && !showTooltipOnDisabled)}
      className={styles.iconButtonWrapper}
    >
      <button
        type="button"
        {...attributes}
        {...getBusyProps(isBusy, onClick)}
        aria-label={loading ? getLoadingLabel(ariaLabel) : ariaLabel}
        data-icon-button={dataTestId}
        className={clsx(
          styles.button,
          styles.iconOnly,
          styles[buttonType],
          styles[buttonSize],
          critical && styles.critical,
          disabled && !loading && styles.disabled,
          className,
        )}
      >
        {loading ? <Spinner size={getSpinnerSize(buttonSize)} /> : icon}
      </button>
    </Tooltip>
  );
}
