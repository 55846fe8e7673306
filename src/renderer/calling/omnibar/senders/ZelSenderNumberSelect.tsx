/*
 * Lets the user pick a channel together with the number to call from. The options form one flat
 * list, and the caller holds the chosen one. On a choice, the option is found by its id and its
 * number is read afresh from the channels before it is handed on. The trigger and the items show
 * the same icon, label and value, the trigger as one text and the items in separate columns.
 */
import { k, t } from '@/i18n';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { type Channel, channelSenderNumber } from '@/renderer/store';
import { ChannelIcon, Select } from '@/renderer/ui';
import styles from './CallerIdSelect.module.css';
import type { ZelSenderOption } from './useZelSenderNumberChoice';

type ZelSenderNumberSelectProps = {
  selectedOption: ZelSenderOption | undefined;
  options: ZelSenderOption[];
  /**
   * Gets a copy of the option, not the object from the list, so compare by id and not by identity.
   */
  setOption: (option: ZelSenderOption) => void;
  channels: Channel[];
  webUserId: string;
  disabled?: boolean;
  /** Draws it as a field of a form, with a border. */
  isField?: boolean;
};

export function ZelSenderNumberSelect({
  selectedOption,
  options,
  setOption,
  channels,
  webUserId,
  disabled,
  isField,
}: ZelSenderNumberSelectProps) {
  // An id that is no longer listed is ignored, without an event.
  const choose = (optionId: string) => {
    const option = options.find(({ id }) => id === optionId);
    if (!option) return;
    amplitudeTrack({ name: 'Omnibar Channel Changed' });
    // The channel's present number for this user comes first; the option's own is used when the
    // channel yields none. Only phoneNumber is replaced, and the displayed texts stay those of the
    // option.
    const phoneNumber = channelSenderNumber(option.channelId, channels, webUserId) ?? option.phoneNumber;
    setOption({ ...option, phoneNumber });
  };
  return (
    <Select value={selectedOption?.id ?? null} onChange={choose} disabled={disabled}>
      <ZelSenderNumberLabel selectedOption={selectedOption} isField={isField} />
      <Select.List>
        {options.map((option) => (
          <Select.List.Item key={option.id} value={option.id}>
            <ZelSenderNumberOption {...option} />
          </Select.List.Item>
        ))}
      </Select.List>
    </Select>
  );
}

const ZelSenderNumberLabel = ({
  selectedOption,
  isField,
}: {
  /**
   * Undefined until a choice is made; icon and text are then left out and the placeholder is
   * passed alone.
   */
  selectedOption?: ZelSenderOption;
  isField?: boolean;
}) => (
  <Select.Trigger
    ariaLabel={t(k.channelSelectZelPbx_ariaLabel)}
    placeholder={t(k.searchDialog_senderNumberSelect_placeholder)}
    icon={selectedOption && <ChannelIcon icon={selectedOption.displayIcon} hasBackground={false} />}
    className={isField ? undefined : styles.trigger}
  >
    {selectedOption && `${selectedOption.displayLabel} - ${selectedOption.displayValue}`}
  </Select.Trigger>
);

const ZelSenderNumberOption = ({ displayIcon, displayLabel, displayValue }: ZelSenderOption) => (
  <span className={styles.option}>
    <ChannelIcon icon={displayIcon} hasBackground={false} />
    <span className={styles.name}>{displayLabel}</span>
    <span className={styles.number}>{displayValue}</span>
  </span>
);
