/*
 * Offers a dial button for the default number and, where there is more to choose from, a menu with
 * all the numbers. Both halves report the chosen number through the same onClick. The menu is a
 * radio group that marks the default number, but a pick dials at once and does not change the
 * default.
 */
import { type ReactNode, useState } from 'react';
import { k, t } from '@/i18n';
import { SolidIcons } from '@/renderer/assets/icons';
import { getPhoneNumberLabelText } from '@/renderer/core/numbers/phoneNumberLabels';
import { localizePhoneNumber, type PhoneNumberEntry } from '@/renderer/core/numbers/phoneNumbers';
import { useCurrentUser } from '@/renderer/store';
import { ignoreRepeatClick } from '../../hooks/ignoreRepeatClick';
import { ButtonSize } from '../button/buttonTypes';
import { Menu } from '../menu/Menu';
import { MenuRadioGroup } from '../menu/MenuRadioGroup';
import { Tooltip } from '../tooltip/Tooltip';
import styles from './CallSplitButton.module.css';
import { DialButton, type DialType } from './DialButton';

type CallSplitButtonProps = {
  phoneNumbers: PhoneNumberEntry[];
  /** The number that the main half dials. Without one, only the list does. */
  defaultPhoneNumber: PhoneNumberEntry | null;
  onClick: (e164: string) => void;
  buttonSize?: 'small' | 'medium';
  disabled?: boolean;
  dataTestId?: string;
  type?: DialType;
  /**
   * Replaces the description of the default number on the main half; the list's own tooltip is
   * unaffected.
   */
  tooltip?: ReactNode;
};

/** Calls a contact: at its default number, or at another one picked from the list beside the button. */
export function CallSplitButton({
  phoneNumbers,
  defaultPhoneNumber,
  onClick,
  buttonSize = ButtonSize.MEDIUM,
  disabled = false,
  dataTestId,
  type,
  tooltip,
}: CallSplitButtonProps) {
  const region = useCurrentUser().getPhoneNumberRegion();
  // Tracked only to silence the trigger's tooltip while the list is open.
  const [isListOpen, setIsListOpen] = useState(false);
  // The list must offer something the main half does not. One number that is the default needs no
  // list; one number without a default does, as the main half cannot dial it. With no numbers and
  // no default, a lone disabled button remains.
  const isSplit = phoneNumbers.length > (defaultPhoneNumber ? 1 : 0);

  // Without a default number this half is disabled, and the empty string only satisfies the type.
  // ignoreRepeatClick keeps a double click from dialling twice.
  const mainHalf = (
    <DialButton
      buttonSize={buttonSize}
      disabled={disabled || !defaultPhoneNumber}
      dialType={type}
      tooltip={tooltip ?? describeNumber(defaultPhoneNumber, region, isSplit)}
      onClick={ignoreRepeatClick(() => onClick(defaultPhoneNumber?.e164 ?? ''))}
      className={isSplit ? styles.mainHalf : undefined}
    />
  );
  if (!isSplit) return mainHalf;

  // The radio values are positions in phoneNumbers, as strings. With work and mobile, and work as
  // the default, "0" is checked; picking mobile passes "1", which is turned back into an index to
  // find its number. Without a default, findIndex gives -1 and no entry is checked. If the default
  // number is listed twice, only its first place is checked.
  return (
    <div
      className={styles.split}
      data-size={buttonSize}
      data-disabled={disabled || undefined}
      data-dial-result-type={type}
      data-testid={dataTestId}
    >
      {mainHalf}
      <span className={styles.divider} data-testid="call-split-button-divider" data-dial-result-type={type} />
      <Menu onOpenChange={setIsListOpen}>
        <Tooltip
          content={t(k.global_callButton_menu_tooltip_label)}
          placement="bottom"
          offset={4}
          padding={4}
          usePortal
          disabled={isListOpen || disabled}
        >
          <Menu.Trigger
            className={styles.trigger}
            ariaLabel={t(k.global_button_openContextMenu_alt)}
            disabled={disabled}
            dataTestId="call-split-button-dropdown"
          >
            <SolidIcons.Expand size={16} />
          </Menu.Trigger>
        </Tooltip>
        <Menu.List>
          {/* One number may stand under two labels, so the places tell them apart. */}
          <MenuRadioGroup
            value={String(phoneNumbers.findIndex(({ e164 }) => e164 === defaultPhoneNumber?.e164))}
            onValueChange={(index) => onClick(phoneNumbers[Number(index)]!.e164)}
          >
            {phoneNumbers.map(({ e164, label, type: numberType }, index) => {
              // For the region DE, +492214710284 reads 0221 4710284, and its label makes that
              // "Work: 0221 4710284". An entry without a label shows the number alone.
              const text = localizePhoneNumber(e164, region);
              return (
                <MenuRadioGroup.Item
                  key={`${label} ${e164}`}
                  value={String(index)}
                  label={label ? `${getPhoneNumberLabelText(label, numberType)}: ${text}` : text}
                />
              );
            })}
          </MenuRadioGroup>
        </Menu.List>
      </Menu>
    </div>
  );
}

/**
 * Makes the main half's tooltip from the default number, with its label and in the user's regional
 * format.
 */
function describeNumber(number: PhoneNumberEntry | null, region: string, isSplit: boolean): string {
  const text = localizePhoneNumber(number?.e164 ?? '', region);
  // The label OTHER says little when there is no second number to compare with, so a different
  // text without the label is used.
  if (!isSplit && number?.label === 'OTHER') return t(k.global_callButton_tooltip_onlyNumber_label, text);
  // Without a number, the label text is looked up with null and STANDARD, so the tooltip still
  // gets a string.
  const label = getPhoneNumberLabelText(number?.label ?? null, number?.type ?? 'STANDARD');
  return t(k.global_callButton_tooltip_label, label, text);
}
