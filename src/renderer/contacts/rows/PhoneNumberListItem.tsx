/*
 * Shows a phone number as a row with a dial button inside a context menu for copying. The number
 * is localized once, and that form is used for display, the accessible name, the clipboard and the
 * callback, while the check for dialling takes the number as passed in.
 */
import clsx from 'clsx';
import { k, t } from '@/i18n';
import { SolidIcons } from '@/renderer/assets/icons';
import { translatePhoneNumberLabel } from '@/renderer/core/numbers/phoneNumberLabels';
import { localizePhoneNumber } from '@/renderer/core/numbers/phoneNumbers';
import { useCurrentUser } from '@/renderer/store';
import { useMultiCall } from '@/renderer/telephony/react';
import { CopyContextMenu, copyToClipboard, ignoreRepeatClick, useNetworkStatus } from '@/renderer/ui';
import rowStyles from './contactRow.module.css';
import styles from './PhoneNumberListItem.module.css';

type PhoneNumberListItemProps = {
  /** In E.164. */
  phoneNumber: string;
  label?: string | null;
  /** Receives the number as it is shown. */
  onClick?: (localized: string) => void;
  className?: string;
};

/** One phone number as a row that dials it; a right-click copies it. */
export function PhoneNumberListItem({ phoneNumber, label, onClick, className }: PhoneNumberListItemProps) {
  const localized = localizePhoneNumber(phoneNumber, useCurrentUser().getPhoneNumberRegion());
  const { canDial } = useMultiCall();
  const { isNetworkOnline } = useNetworkStatus();
  // Undefined when there is no handler or the number cannot be dialled now; the button's state
  // below follows from that.
  const dial = onClick && canDial([phoneNumber]) ? ignoreRepeatClick(() => onClick(localized)) : undefined;
  // `aria-disabled` is used in place of `disabled`, so the row can still be focused and keeps its
  // accessible name. The dimmed look covers one case more than `aria-disabled`: it also appears
  // when the network is offline.
  return (
    <CopyContextMenu copyOnClick={() => copyToClipboard(localized)} className={clsx(styles.item, className)}>
      <button
        type="button"
        aria-label={`${t(k.call_button_dial_label)} ${localized}`}
        aria-disabled={!dial}
        className={clsx(rowStyles.row, styles.button, !(dial && isNetworkOnline) && styles.dimmed)}
        onClick={dial}
      >
        <span className={styles.text}>
          {label && <span className={styles.label}>{translatePhoneNumberLabel(label)}</span>}
          {localized}
        </span>
        <SolidIcons.Call size={20} />
      </button>
    </CopyContextMenu>
  );
}
