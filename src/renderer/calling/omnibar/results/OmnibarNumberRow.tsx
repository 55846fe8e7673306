/*
 * Draws a number that belongs to no listed contact as a result row, with the number as its title
 * and an avatar of unknown type.
 */
import { k, t } from '@/i18n';
import type { NumberField } from '@/renderer/contacts/search/searchResults';
import { createPhoneNumberEntry } from '@/renderer/core/numbers/phoneNumbers';
import { useCurrentUser } from '@/renderer/store';
import { ProfileBlock } from '@/renderer/ui';
import { ResultRow, type ResultRowProps } from './ResultRow';
import styles from './ResultRow.module.css';

type OmnibarNumberRowProps = Omit<ResultRowProps, 'label' | 'dialLabel' | 'number' | 'children'> & {
  field: NumberField;
};

export function OmnibarNumberRow({ field, ...row }: OmnibarNumberRowProps) {
  // The field holds the number as text. The user's region is needed to read it, and gives the e164
  // form for the row and the localized one for display and speech.
  const { e164, localized } = createPhoneNumberEntry(field.data, useCurrentUser().getPhoneNumberRegion());
  const label = `${t(k.call_button_dial_label)} ${localized}`;
  return (
    <ResultRow {...row} number={e164} label={label} dialLabel={label}>
      <ProfileBlock
        title={<span className={styles.title}>{localized}</span>}
        avatarTitle={localized}
        avatar={{ type: 'unknown', size: 'xsmall' }}
      />
    </ResultRow>
  );
}
