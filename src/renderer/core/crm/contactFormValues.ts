import { PhoneNumberLabel, type SupportedIntegration } from '@/renderer/data';
import { createPhoneNumberEntry, isValidPhoneNumber, localizePhoneNumber } from '../numbers/phoneNumbers';
import { pickUnusedPhoneNumberLabel } from './contactPhoneNumbers';
import type { ContactRecord } from './contactRecord';
import type { ContactFields } from './toContact';

export type NumberRow = {
  id: string;
  label: PhoneNumberLabel;
  /** What the field shows. */
  text: string;
  /** What the CRM gets: E.164 where the text is a valid number, else the text. */
  number: string;
  /** The CRM itself gave the label, so it stays even where the CRM doesn't offer it for new numbers. */
  hasStoredLabel?: boolean;
};

type TextField = 'FULL_NAME' | 'FIRST_NAME' | 'LAST_NAME' | 'EMAIL' | 'ORGANIZATION';
export type ContactFormValues = Record<TextField, string> & { phoneNumbers: NumberRow[] };

/** A row for what the user has typed or brought along. A valid number shows as the user's region writes it. */
export function createNumberRow(
  id: string,
  typed: string,
  region: string,
  label: PhoneNumberLabel,
): NumberRow {
  const { e164, localized } = createPhoneNumberEntry(typed, region);
  const isFull = e164.startsWith('+');
  return { id, label, text: isFull ? localized : typed, number: e164.trim() };
}

const isKnownLabel = (label: string | null): label is PhoneNumberLabel =>
  Object.values<string | null>(PhoneNumberLabel).includes(label);

export function valuesOfNewContact(phoneNumber: string | undefined, region: string): ContactFormValues {
  const number = phoneNumber && isValidPhoneNumber(phoneNumber, region) ? phoneNumber : '';
  return {
    FULL_NAME: '',
    FIRST_NAME: '',
    LAST_NAME: '',
    EMAIL: '',
    ORGANIZATION: '',
    phoneNumbers: [createNumberRow('first', number, region, 'WORK')],
  };
}

/** The same as long as the CRM has the number, which may stand under two labels. */
const getStoredRowId = (numbers: readonly string[], index: number) =>
  `${numbers[index]} ${numbers.slice(0, index).filter((each) => each === numbers[index]).length}`;

export function valuesOfContact(
  contact: ContactRecord,
  integration: SupportedIntegration,
  region: string,
  newPhoneNumber?: string,
): ContactFormValues {
  const [firstLabel = 'WORK'] = integration.phoneNumberLabels;
  // The CRM's own spelling may be the national form of another country, so the text is made from E.164.
  const numbers = contact.phoneNumbers.map(({ e164 }) => e164);
  const stored = contact.phoneNumbers.map(({ label, e164 }, index) => ({
    id: getStoredRowId(numbers, index),
    label: isKnownLabel(label) ? label : firstLabel,
    text: localizePhoneNumber(e164, region),
    number: e164,
    hasStoredLabel: isKnownLabel(label),
  }));
  const added = newPhoneNumber && createNumberRow('added', newPhoneNumber, region, firstLabel);
  return {
    FULL_NAME: contact.name ?? '',
    FIRST_NAME: contact.firstName ?? '',
    LAST_NAME: contact.lastName ?? '',
    EMAIL: contact.email ?? '',
    ORGANIZATION: contact.organization ?? '',
    phoneNumbers: fitLabels(
      added && !numbers.includes(added.number) ? [...stored, added] : stored,
      integration,
    ),
  };
}

/** What the user has typed, by field and row. A removed row is null. */
export type ContactFormChanges = {
  fields: Partial<Record<TextField, string>>;
  rows: ReadonlyMap<string, NumberRow | null>;
  /** The row that a number was typed into, by the id that it gets once it is stored. */
  typedRowIds: ReadonlyMap<string, string>;
};

export const NO_CHANGES: ContactFormChanges = { fields: {}, rows: new Map(), typedRowIds: new Map() };

/** All that the user hasn't touched follows the contact, which colleagues may change meanwhile. */
export const applyChanges = (
  { phoneNumbers, ...stored }: ContactFormValues,
  { fields, rows, typedRowIds }: ContactFormChanges,
): ContactFormValues => {
  const storedIds = phoneNumbers.map(({ id }) => typedRowIds.get(id) ?? id);
  const ids = [...new Set([...storedIds, ...rows.keys()])];
  const find = (id: string) => (rows.has(id) ? rows.get(id) : phoneNumbers.find((row) => row.id === id));
  return { ...stored, ...fields, phoneNumbers: ids.flatMap((id) => find(id) ?? []) };
};

const isSameRow = (a: NumberRow, b: NumberRow | undefined) =>
  a.label === b?.label && a.text === b.text && a.number === b.number;

/** Adds to the changes what has changed between the shown values and the next ones. */
export function addChanges(
  { fields, rows, typedRowIds }: ContactFormChanges,
  { phoneNumbers: shown, ...shownFields }: ContactFormValues,
  { phoneNumbers: next, ...nextFields }: ContactFormValues,
): ContactFormChanges {
  const changedFields = Object.entries(nextFields).filter(
    ([field, text]) => text !== shownFields[field as TextField],
  );
  const removed = shown.filter(({ id }) => next.every((row) => row.id !== id));
  const changed = next.filter(
    (row) =>
      !isSameRow(
        row,
        shown.find(({ id }) => id === row.id),
      ),
  );
  return {
    fields: { ...fields, ...Object.fromEntries(changedFields) },
    rows: new Map([
      ...rows,
      ...removed.map(({ id }) => [id, null] as const),
      ...changed.map((row) => [row.id, row] as const),
    ]),
    typedRowIds,
  };
}

/**
 * A number that the CRM gets while the form is open, by its save or from a colleague, stays in the row it was typed into and
 * gets no second one.
 */
export function keepTypedRows(
  { fields, rows, typedRowIds }: ContactFormChanges,
  shown: readonly NumberRow[],
): ContactFormChanges {
  const numbers = shown.map(({ number }) => number);
  const typed = shown
    .map((row, index) => ({ row, storedId: getStoredRowId(numbers, index) }))
    .filter(({ storedId }) => shown.every(({ id }) => id !== storedId));
  return {
    fields,
    rows: new Map([...rows, ...typed.map(({ row }) => [row.id, row] as const)]),
    typedRowIds: new Map([...typedRowIds, ...typed.map(({ row, storedId }) => [storedId, row.id] as const)]),
  };
}

export function isSameForm(a: ContactFormValues, b: ContactFormValues): boolean {
  const { fields, rows } = addChanges(NO_CHANGES, a, b);
  return Object.keys(fields).length === 0 && rows.size === 0;
}

/** Gives each row a label that the CRM knows and, where it takes each label once, that no other row has. */
export function fitLabels(rows: readonly NumberRow[], integration: SupportedIntegration): NumberRow[] {
  const { phoneNumberLabels, hasUniquePhoneNumberLabels } = integration;
  const settled = rows.filter(({ hasStoredLabel }) => hasStoredLabel);
  for (const row of rows) {
    const isTaken = hasUniquePhoneNumberLabels && settled.some(({ label }) => label === row.label);
    if (!row.hasStoredLabel && !isTaken && phoneNumberLabels.includes(row.label)) settled.push(row);
  }
  return rows.map((row) => {
    if (settled.includes(row)) return row;
    const label = pickUnusedPhoneNumberLabel(integration, hasUniquePhoneNumberLabels ? settled : []);
    const fitted = { ...row, label: label ?? row.label };
    settled.push(fitted);
    return fitted;
  });
}

/** How many number rows a form may have; infinite without a limit. */
export function getNumberLimit({
  limitations,
  hasUniquePhoneNumberLabels,
  phoneNumberLabels,
}: SupportedIntegration): number {
  const byLabels = (hasUniquePhoneNumberLabels && phoneNumberLabels.length) || Infinity;
  return Math.min(limitations?.maxNumbersPerContact ?? Infinity, byLabels);
}

const filledRows = (values: ContactFormValues, integration: SupportedIntegration) =>
  fitLabels(values.phoneNumbers, integration).filter(({ number }) => number);

/** A number that found no free label would overwrite another one in the CRM, so it counts as too many. */
export function hasTooManyNumbers(values: ContactFormValues, integration: SupportedIntegration): boolean {
  const rows = filledRows(values, integration);
  const sharesLabel = (row: NumberRow) =>
    !row.hasStoredLabel && rows.some((other) => other !== row && other.label === row.label);
  return (
    rows.length > (integration.limitations?.maxNumbersPerContact ?? Infinity) ||
    (integration.hasUniquePhoneNumberLabels && rows.some(sharesLabel))
  );
}

/** What the CRM gets: only the fields that it knows. `emptyAs` is "" where an emptied field must be cleared. */
export function toContactFields(
  values: ContactFormValues,
  integration: SupportedIntegration,
  emptyAs: '' | null,
): ContactFields {
  const read = (field: TextField) =>
    integration.contactAttributes.includes(field) ? values[field].trim() || emptyAs : null;
  return {
    name: read('FULL_NAME'),
    firstName: read('FIRST_NAME'),
    lastName: read('LAST_NAME'),
    email: read('EMAIL'),
    organization: read('ORGANIZATION'),
    phoneNumbers: filledRows(values, integration).map(({ label, number }) => ({
      label,
      phoneNumber: number,
    })),
  };
}
