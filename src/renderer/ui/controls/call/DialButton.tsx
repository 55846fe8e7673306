/*
 * Renders an IconButton whose icon, label and look follow from two props: dialType chooses between
 * calling and adding a transfer target, and callButtonType refines only the calling case. The
 * caller's attributes are spread first, so what is set here wins over them. A null dialType
 * disables the button whatever disabled says.
 */
import clsx from 'clsx';
import { k, t } from '@/i18n';
import { Icons, SolidIcons } from '@/renderer/assets/icons';
import { ButtonType } from '../button/buttonTypes';
import { IconButton, type IconButtonProps } from '../button/IconButton';
import styles from './DialButton.module.css';

export type DialType = 'dial' | 'transfer';

type DialButtonProps = Omit<IconButtonProps, 'icon' | 'ariaLabel' | 'buttonType' | 'critical'> & {
  callButtonType?: 'call' | 'accept' | 'decline';
  /** What a click does; null when neither is possible. */
  dialType?: DialType | null;
};

/** Dials a number or, during a call, adds it as a transfer target. */
export function DialButton({
  callButtonType = 'call',
  dialType = 'dial',
  disabled = false,
  className,
  ...attributes
}: DialButtonProps) {
  // Null counts as not transferring, so a button that can do nothing keeps the call icon and
  // label, and 'accept' or 'decline' still styles it.
  const isTransfer = dialType === 'transfer';
  return (
    <IconButton
      {...attributes}
      icon={
        isTransfer ? <Icons.DesktopForwarded data-icon="transfer" /> : <SolidIcons.Call data-icon="call" />
      }
      ariaLabel={t(isTransfer ? k.call_button_addParticipant_label : k.call_button_dial_label)}
      buttonType={ButtonType.PRIMARY}
      critical={!isTransfer && callButtonType === 'decline'}
      disabled={disabled || !dialType}
      className={clsx(!isTransfer && callButtonType === 'accept' && styles.accept, className)}
      data-dial-result-type={dialType ?? undefined}
    />
  );
}
