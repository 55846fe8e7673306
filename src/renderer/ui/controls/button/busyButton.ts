import type { MouseEvent } from 'react';
import { k, t } from '@/i18n';
import { ButtonSize } from './buttonTypes';

/** A busy button keeps focus and its place in the tab order, so it is never disabled natively. */
export function getBusyProps(
  isBusy: boolean,
  onClick: ((event: MouseEvent<HTMLButtonElement>) => void) | undefined,
) {
  return isBusy ? { 'aria-disabled': true, onClick: swallowClick } : { onClick };
}

function swallowClick(event: MouseEvent) {
  event.preventDefault();
  event.stopPropagation();
}

export const getLoadingLabel = (label: string) => t(k.global_button_loading_ariaLabel, label);

export const getSpinnerSize = (size: ButtonSize) => (size === ButtonSize.MICRO ? 'small' : size);
