/*
 * Edits the phone numbers of a contact as rows of a label and a text. The caller owns the rows;
 * the list fits their labels to the integration on each render and answers a change with a whole
 * new array made from those fitted rows. Its single piece of state is the id of the row added
 * last, which moves the focus there. In a row, typed text is turned into a display text and a
 * number, which are stored together.
 */
import { useState } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import {
  createNumberRow,
  fitLabels,
  getNumberLimit,
  type NumberRow,
} from '@/renderer/core/crm/contactFormValues';
import { translatePhoneNumberLabel } from '@/renderer/core/numbers/phoneNumberLabels';
import { stripInvisibleMarks } from '@/renderer/core/numbers/phoneNumbers';
import type { PhoneNumberLabel, SupportedIntegration } from '@/renderer/data';
import { useCurrentUser } from '@/renderer/store';
import { Button, ButtonType, IconButton, Select, TextInput, useFocusWhen } from '@/renderer/ui';
import styles from './PhoneNumberInputList.module.css';

type PhoneNumberInputListProps = {
  integration: SupportedIntegration;
  /** Where the form opens for a further number. */
  startsAtLast: boolean;
  /**
   * As the caller holds them. What is shown and sent back is based on the fitted rows instead.
   */
  phoneNumbers: readonly NumberRow[];
  setPhoneNumbers: (rows: NumberRow[]) => void;
};

/** The numbers of a contact, within the labels and the limit of its CRM. */
export function PhoneNumberInputList({
  integration,
  startsAtLast,
  phoneNumbers,
  setPhoneNumbers,
}: PhoneNumberInputListProps) {
  // Undefined until a number is added, so no row matches it when the form opens.
  const [addedId, setAddedId] = useState<string>();
  // The handlers below find a row by identity, so they have to search this array and not
  // `phoneNumbers`, whose objects may be different ones.
  const rows = fitLabels(phoneNumbers, integration);
  // If this isn't finite, the button shows no count and the list never becomes full.
  const limit = getNumberLimit(integration);
  // `>=` also covers a contact that has more numbers than the CRM allows: 4 rows with a limit of 3
  // still block adding.
  const isFull = rows.length >= limit;

  const add = () => {
    // Needed twice, for the row and for the focus. It is also the React key, so an input keeps its
    // identity when a row above it is deleted.
    const id = crypto.randomUUID();
    // With unique labels and a list of MOBILE and WORK this gives MOBILE; without unique labels,
    // or with an empty list, WORK. MOBILE may be taken already, so the new row goes through
    // `fitLabels` together with the others.
    const label = (integration.hasUniquePhoneNumberLabels && integration.phoneNumberLabels[0]) || 'WORK';
    setPhoneNumbers(fitLabels([...rows, { id, label, text: '', number: '' }], integration));
    setAddedId(id);
  };
  return (
    <div className={styles.list}>
      {rows.map((row) => (
        <div key={row.id} className={styles.row} data-leaves-focus>
          <PhoneNumberCombobox
            row={row}
            labels={integration.phoneNumberLabels}
            usedLabels={integration.hasUniquePhoneNumberLabels ? rows.map(({ label }) => label) : []}
            shouldFocus={row.id === addedId}
            wantsFocus={startsAtLast && row === rows.at(-1)}
            onChange={(changed) => setPhoneNumbers(rows.map((each) => (each === row ? changed : each)))}
          />
          <IconButton
            critical
            buttonType={ButtonType.QUIET}
            icon={<Icons.Delete />}
            ariaLabel={t(k.contactDetail_button_deleteNumber_label)}
            onClick={() => setPhoneNumbers(rows.filter((each) => each !== row))}
          />
        </div>
      ))}
      <Button buttonType={ButtonType.QUIET} disabled={isFull} className={styles.add} onClick={add}>
        <Icons.Add size={16} />
        {t(k.contactDetail_button_addContact_label)}
        {Number.isFinite(limit) && ` (${rows.length}/${limit})`}
      </Button>
      {isFull && (
        <p className={styles.limit}>
          {t(k.global_text_contactMaxNumbersReached, integration.displayName, limit)}
        </p>
      )}
    </div>
  );
}

/**
 * Makes differently spaced texts comparable: "+49 151" and "49151" both give "49151".
 */
const getDigits = (text: string) => text.replace(/\D/g, '');

type PhoneNumberComboboxProps = {
  row: NumberRow;
  labels: readonly PhoneNumberLabel[];
  /**
   * Includes the label of this row itself, which is why the options below exempt it. Empty if
   * labels may repeat, and then no option is disabled.
   */
  usedLabels: readonly PhoneNumberLabel[];
  /**
   * Moves the focus by way of the hook, whereas `wantsFocus` merely marks the input with a data
   * attribute.
   */
  shouldFocus: boolean;
  wantsFocus: boolean;
  onChange: (row: NumberRow) => void;
};

function PhoneNumberCombobox({
  row,
  labels,
  usedLabels,
  shouldFocus,
  wantsFocus,
  onChange,
}: PhoneNumberComboboxProps) {
  const region = useCurrentUser().getPhoneNumberRegion();
  const input = useFocusWhen<HTMLInputElement>(shouldFocus);

  // The number is stored with every change, even when the text stays as typed. If "49151" came
  // back formatted with the digits "4949151", the digits would differ and the input would keep
  // "49151".
  const changeText = (typed: string) => {
    const { text, number } = createNumberRow(row.id, stripInvisibleMarks(typed), region, row.label);
    // Another text would throw the caret to the end, so only typing there is formatted.
    const isTypingAtEnd = input.current?.selectionStart === typed.length;
    // Half a number with its country code but no "+" reads as one of the user's region, and the rest would complete that one.
    const isUnambiguous = typed.startsWith('+') || getDigits(text) === getDigits(typed);
    onChange({ ...row, text: isTypingAtEnd && isUnambiguous ? text : typed, number });
  };
  // The select hands over a plain string, and looking it up gives a proper label. An unknown or
  // unchanged one is ignored, so `hasStoredLabel` is reset only by a real change.
  const changeLabel = (chosen: string) => {
    const label = labels.find((each) => each === chosen);
    if (label && label !== row.label) onChange({ ...row, label, hasStoredLabel: false });
  };
  return (
    <>
      <Select value={row.label} onChange={changeLabel}>
        <Select.Trigger
          ariaLabel={t(k.phoneNumberCombobox_select_ariaLabel)}
          placeholder={t(k.settingsPhone_select_phoneNumberType_placeholder)}
        >
          {translatePhoneNumberLabel(row.label)}
        </Select.Trigger>
        <Select.List>
          {labels.map((label) => (
            <Select.List.Item
              key={label}
              value={label}
              disabled={label !== row.label && usedLabels.includes(label)}
            >
              {translatePhoneNumberLabel(label)}
            </Select.List.Item>
          ))}
        </Select.List>
      </Select>
      <TextInput
        ref={input}
        data-wants-focus={wantsFocus || undefined}
        type="tel"
        autoComplete="off"
        ariaLabel={t(k.phoneNumberCombobox_input_ariaLabel)}
        placeholder="0151 12345678"
        value={row.text}
        onChange={changeText}
      />
    </>
  );
}
