/*
 * Checks how the contact form turns a CRM contact into editable rows, fits phone number labels to
 * what the CRM allows, and produces the fields to send. The later tests replay edits made while
 * the stored contact changes underneath: changes are collected against the shown values and then
 * applied to a newer contact. Small factories build the integration and the contacts, so each case
 * states only what differs.
 */
import { expect, test } from 'vitest';
import type { DorixContact, SupportedIntegration } from '@/renderer/data';
import {
  addChanges,
  applyChanges,
  type ContactFormValues,
  createNumberRow,
  getNumberLimit,
  hasTooManyNumbers,
  keepTypedRows,
  NO_CHANGES,
  toContactFields,
  valuesOfContact,
  valuesOfNewContact,
} from './contactFormValues';
import { toContact } from './toContact';

/**
 * By default a CRM with two labels, each usable once, so a third number finds no free one.
 */
const crm = (fields: Partial<SupportedIntegration> = {}) =>
  ({
    contactAttributes: ['FIRST_NAME', 'LAST_NAME'],
    phoneNumberLabels: ['WORK', 'MOBILE'],
    hasUniquePhoneNumberLabels: true,
    ...fields,
  }) as SupportedIntegration;

/**
 * The localized form is the American national one, which would be misread in the region DE used
 * below; the form must work from e164.
 */
const contactWith = (labels: (string | null)[]) =>
  toContact({
    id: '7',
    source: 'HUBSPOT',
    lastName: 'King',
    phoneNumbers: labels.map((label, index) => ({
      label,
      e164: `+1415555017${index}`,
      localized: `(415) 555-017${index}`,
    })),
  } as DorixContact);

test.each([
  ['takes a free label', ['WORK'], crm(), ['WORK', 'MOBILE'], false],
  [
    'may repeat one where that is allowed',
    ['WORK'],
    crm({ hasUniquePhoneNumberLabels: false }),
    ['WORK', 'WORK'],
    false,
  ],
  ['leaves a label that the CRM gave but does not offer', ['PAGER'], crm(), ['PAGER', 'WORK'], false],
  ['does not meet a number without a label', [null], crm(), ['WORK', 'MOBILE'], false],
  ['is refused when no label is left', ['WORK', 'MOBILE'], crm(), ['WORK', 'MOBILE', 'WORK'], true],
  [
    'is refused above the limit',
    ['WORK'],
    crm({ limitations: { maxNumbersPerContact: 1 } }),
    ['WORK', 'MOBILE'],
    true,
  ],
])('an added number %s', (_case, stored, integration, labels, isRefused) => {
  // The added number starts with the first label, WORK, and moves on only if that is taken. With
  // WORK and MOBILE both stored it finds none, keeps WORK and shares it with a stored row, which
  // is what refuses it.
  const values = valuesOfContact(contactWith(stored), integration, 'DE', '030 23125001');
  expect(toContactFields(values, integration, '').phoneNumbers.map(({ label }) => label)).toEqual(labels);
  expect(hasTooManyNumbers(values, integration)).toBe(isRefused);
});

test("a foreign number is shown with its country code and never read in the user's region", () => {
  const values = valuesOfContact(contactWith(['WORK']), crm(), 'DE');
  const { text } = values.phoneNumbers[0]!;
  expect(text).toBe('+1 415 555 0170');
  // Changing the last digit gives "+1 415 555 0179". The country code in the text outweighs the
  // region DE, so the number stays American.
  expect(createNumberRow('1', text.replace(/0$/, '9'), 'DE', 'WORK').number).toBe('+14155550179');
});

test('only the fields and labels of the chosen CRM are sent, and no empty rows', () => {
  // "no number" is not valid, so the first row starts empty and must be missing from the result.
  // FULL_NAME is not among this CRM's attributes and becomes null, while the empty FIRST_NAME is
  // known and becomes "".
  const values = {
    ...valuesOfNewContact('no number', 'DE'),
    FULL_NAME: 'Typed for another CRM',
    LAST_NAME: ' King ',
  };
  // HOME is not offered by this CRM, so the row falls back to WORK. The empty row holds WORK too,
  // which is no obstacle here because labels may repeat.
  values.phoneNumbers.push(createNumberRow('2', '030 23125001', 'DE', 'HOME'));
  expect(toContactFields(values, crm({ hasUniquePhoneNumberLabels: false }), '')).toEqual({
    name: null,
    firstName: '',
    lastName: 'King',
    email: null,
    organization: null,
    phoneNumbers: [{ label: 'WORK', phoneNumber: '+493023125001' }],
  });
});

test.each([
  [true, undefined, 2],
  [true, 1, 1],
  [false, 5, 5],
  [false, undefined, Infinity],
])(
  'with unique labels %j and at most %j numbers a form takes %d',
  (isUnique, maxNumbersPerContact, limit) => {
    // The smaller of the two limits wins: two unique labels and a maximum of 1 give 1. Labels that
    // may repeat set no limit, so without a maximum the result is Infinity.
    expect(
      getNumberLimit(crm({ hasUniquePhoneNumberLabels: isUnique, limitations: { maxNumbersPerContact } })),
    ).toBe(limit);
  },
);

const number = (e164: string) => ({ label: 'WORK', e164, localized: e164 });
const valuesWith = (...numbers: string[]) => {
  const contact = { id: '7', source: 'HUBSPOT', lastName: 'King', phoneNumbers: numbers.map(number) };
  return valuesOfContact(
    toContact(contact as DorixContact),
    crm({ hasUniquePhoneNumberLabels: false }),
    'DE',
  );
};
const [OLD, CORRECTED, OTHER, TYPED] = [
  '+14155550170',
  '+14155550171',
  '+14155550172',
  '+14155550173',
] as const;
/**
 * Its id matches no stored row, whose ids are made from the number, so it counts as an addition.
 */
const addedRow = createNumberRow('added', TYPED, 'DE', 'WORK');

type Rows = ContactFormValues['phoneNumbers'];

test.each<[string, (rows: Rows) => Rows, string[]]>([
  ['adds one', (rows) => [...rows, addedRow], [CORRECTED, OTHER, TYPED]],
  ['removes the other', ([first]) => [first!], [CORRECTED]],
  ['changes the other', ([first, second]) => [first!, { ...second!, number: TYPED }], [CORRECTED, TYPED]],
  [
    'changes the same',
    ([first, second]) => [{ ...first!, number: TYPED }, second!],
    [CORRECTED, OTHER, TYPED],
  ],
])('a number that a colleague corrects stays corrected when the user %s', (_case, edit, expected) => {
  // Only touched rows enter the changes. Editing the row of OLD itself leaves a change under an id
  // that the corrected contact no longer has, so TYPED is appended after the stored rows instead
  // of replacing CORRECTED.
  const before = valuesWith(OLD, OTHER);
  const changes = addChanges(NO_CHANGES, before, { ...before, phoneNumbers: edit(before.phoneNumbers) });
  const after = applyChanges(valuesWith(CORRECTED, OTHER), changes);
  expect(after.phoneNumbers.map((row) => row.number)).toEqual(expected);
});

test.each<[string, (rows: Rows) => Rows, string[]]>([
  ['leaves it', (rows) => rows, [CORRECTED, OTHER]],
  ['corrects it again', ([first, second]) => [{ ...first!, number: TYPED }, second!], [TYPED, OTHER]],
  ['removes it', ([, second]) => [second!], [OTHER]],
])(
  'a corrected number stands in the form once when the user %s while it is saved',
  (_case, edit, expected) => {
    const before = valuesWith(OLD, OTHER);
    const [first, second] = before.phoneNumbers;
    // The row keeps the id made from OLD although its number is now CORRECTED, as in a form whose
    // save is under way.
    const sent = { ...before, phoneNumbers: [{ ...first!, number: CORRECTED }, second!] };
    // Links the id that CORRECTED gets once stored to the row it was typed into. Without the link,
    // applying the changes would show both the stored row and the typed one.
    const sentChanges = keepTypedRows(addChanges(NO_CHANGES, before, sent), sent.phoneNumbers);
    // The second edit is compared with what was sent, not with the first values, and builds on the
    // linked changes. A removal thus sets the typed row to null, which also hides the stored
    // CORRECTED.
    const changes = addChanges(sentChanges, sent, { ...sent, phoneNumbers: edit(sent.phoneNumbers) });
    const after = applyChanges(valuesWith(CORRECTED, OTHER), changes);
    expect(after.phoneNumbers.map((row) => row.number)).toEqual(expected);
  },
);
