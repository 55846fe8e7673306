/*
 * Lets the user pick a phone to call from, grouped by channel. The select knows its items by id
 * only, so a choice is looked up in the groups again before the whole option goes to the caller.
 * The chosen option is held by the caller; nothing is stored here. Label and list are separate
 * components that share one way of writing a phone.
 */
import { k, t } from '@/i18n';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { Select } from '@/renderer/ui';
import styles from './CallerIdSelect.module.css';
import type { ClassicSenderGroup, ClassicSenderOption } from './useSenderPhoneOptions';

type ClassicCallerIdSelectProps = {
  selectedOption: ClassicSenderOption | null;
  options: ClassicSenderGroup[];
  setOption: (option: ClassicSenderOption) => void;
};

export function ClassicCallerIdSelect({ selectedOption, options, setOption }: ClassicCallerIdSelectProps) {
  // The event is sent only for an id that is still among the options; for one that has vanished
  // meanwhile, neither the event nor the choice goes out.
  const choose = (optionId: string) => {
    const option = options.flatMap((group) => group.options).find(({ id }) => id === optionId);
    if (!option) return;
    amplitudeTrack({ name: 'Omnibar Channel Changed' });
    setOption(option);
  };
  return (
    <Select value={selectedOption?.id ?? null} onChange={choose}>
      <ClassicCallerIdLabel selectedOption={selectedOption} className={styles.trigger} />
      <ClassicCallerIdOptionList senderNumberOptions={options} />
    </Select>
  );
}

/**
 * A phone 100 labelled "Desk" reads "100 (Desk)", and just "100" without a label.
 */
const describePhone = ({ phoneNumber, phoneNumberLabel }: ClassicSenderOption) =>
  phoneNumberLabel ? `${phoneNumber} (${phoneNumberLabel})` : phoneNumber;

type ClassicCallerIdLabelProps = { selectedOption: ClassicSenderOption | null; className?: string };

/**
 * Without a chosen option the child is null, which leaves the trigger to its placeholder.
 */
export const ClassicCallerIdLabel = ({ selectedOption, className }: ClassicCallerIdLabelProps) => (
  <Select.Trigger
    ariaLabel={t(k.channelSelect_ariaLabel)}
    placeholder={t(k.searchDialog_senderNumberSelect_placeholder)}
    className={className}
  >
    {selectedOption && `${selectedOption.channelName} - ${describePhone(selectedOption)}`}
  </Select.Trigger>
);

/** Every phone below each channel. Those that are offline are listed like the others. */
export const ClassicCallerIdOptionList = ({
  senderNumberOptions,
}: {
  /**
   * The count in a group's heading is that of all its phones, so a channel "Sales" with three
   * phones, one of them offline, reads "Sales (3)".
   */
  senderNumberOptions: ClassicSenderGroup[];
}) => (
  <Select.List>
    {senderNumberOptions.map(({ id, displayValue, options }) => (
      <Select.List.ItemGroup key={id} label={`${displayValue} (${options.length})`}>
        {options.map((option) => (
          <Select.List.Item key={option.id} value={option.id}>
            {describePhone(option)}
          </Select.List.Item>
        ))}
      </Select.List.ItemGroup>
    ))}
  </Select.List>
);
