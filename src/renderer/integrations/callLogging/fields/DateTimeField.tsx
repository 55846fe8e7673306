import { useState } from 'react';
import { k, t } from '@/i18n';
import { TextInput } from '@/renderer/ui';

type DateTimeFieldProps = {
  type: 'date' | 'time';
  value: string;
  onChange: (value: string) => void;
  min?: string;
  disabled?: boolean;
};

/** Later years have more than four digits, which a date can't be read back from. */
const LATEST_DATE = '9999-12-31';

/** Reports only complete and valid values; leaving the field with another one brings the last of those back. */
export function DateTimeField({ type, value, onChange, min, disabled }: DateTimeFieldProps) {
  const [unreported, setUnreported] = useState<string>();
  const max = type === 'date' ? LATEST_DATE : undefined;

  const change = (text: string) => {
    const isValid = text !== '' && text.length <= LATEST_DATE.length && text >= (min ?? '');
    setUnreported(isValid ? undefined : text);
    if (isValid) onChange(text);
  };
  return (
    <TextInput
      type={type}
      label={t(type === 'date' ? k.global_datePicker_label : k.global_timePicker_label)}
      value={unreported ?? value}
      min={min}
      max={max}
      disabled={disabled}
      error={!!unreported}
      onChange={change}
      onBlur={() => setUnreported(undefined)}
    />
  );
}
