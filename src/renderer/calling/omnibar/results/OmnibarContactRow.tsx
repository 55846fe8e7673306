/*
 * Draws a contact as a result row with its name, avatar, presence and the number it is offered
 * with. The field from the search supplies the number and the marked matches, while the contact
 * itself is looked up again by id. From these come both the visible content and the spoken labels,
 * which ResultRow receives together with the row props passed through from the list.
 */
import clsx from 'clsx';
import { k, t } from '@/i18n';
import { useTeamContactStatus, useTeamWebuser } from '@/renderer/contacts/colleagueStatus';
import type { ContactField } from '@/renderer/contacts/search/searchResults';
import { useContactById } from '@/renderer/contacts/useContactById';
import { getContactAvatarType, getContactDisplayName } from '@/renderer/core/crm/contactNames';
import { localizeContactNumber } from '@/renderer/core/crm/contactPhoneNumbers';
import { getPhoneNumberLabelText } from '@/renderer/core/numbers/phoneNumberLabels';
import { useAccountFeatureFlags, useCurrentUser } from '@/renderer/store';
import {
  getPresenceStatusLabel,
  PresenceStatusLabel,
  ProfileBlock,
  SearchHighlightText,
  useNetworkStatus,
} from '@/renderer/ui';
import { OtherNumbersPopover } from './OtherNumbersPopover';
import { ResultRow, type ResultRowProps } from './ResultRow';
import styles from './ResultRow.module.css';

type OmnibarContactRowProps = Omit<ResultRowProps, 'label' | 'dialLabel' | 'number' | 'children'> & {
  field: ContactField;
};

export function OmnibarContactRow({ field, ...row }: OmnibarContactRowProps) {
  const { displayNumber, otherNumbers, numberMatch } = field.data;
  const { contactNameFormat, getPhoneNumberRegion } = useCurrentUser();
  // The contact in the field dates from the search, so the looked-up one goes first and the
  // field's copy fills in while there is none.
  const { contact: freshContact } = useContactById(field.data.contact.id);
  const contact = freshContact ?? field.data.contact;
  const { title, subTitle } = getContactDisplayName(contact);
  const presence = usePresence(freshContact);

  const region = getPhoneNumberRegion();
  // A contact may have no number to display. Then number is falsy, the number line is left out and
  // the dial label is just the name.
  const number = displayNumber && localizeContactNumber(displayNumber, region);
  const numberLabel = displayNumber && getPhoneNumberLabelText(displayNumber.label, displayNumber.type);
  // numberLabel is set whenever number is, since both need displayNumber, and && keeps the text
  // from being built otherwise. Missing parts are filtered out before joining, so no stray commas
  // are spoken.
  const label = [title, presence.word, number && t(k.global_callButton_tooltip_label, numberLabel!, number)];
  // The CRMs mark the name with the first name first.
  const isMarked = contactNameFormat !== 'LAST_NAME_FIRST_NAME';

  return (
    <ResultRow
      {...row}
      number={displayNumber?.e164}
      label={label.filter(Boolean).join(', ')}
      description={[subTitle, presence.statusNote].filter(Boolean).join(', ')}
      dialLabel={number ? `${t(k.call_button_dial_label)} ${number}` : title}
    >
      <ProfileBlock
        title={
          <span className={styles.title}>
            <SearchHighlightText text={title} searchHighlight={isMarked ? field.matches[0] : null} />
          </span>
        }
        avatarTitle={title}
        subTitle={presence.label ?? subTitle}
        statusNote={presence.statusNote}
        avatar={{
          src: contact.avatarUrl,
          type: getContactAvatarType(contact),
          status: presence.status,
          size: 'xsmall',
        }}
      />
      {number && !row.detailMode && (
        <NumberLine label={displayNumber.label === null ? null : numberLabel}>
          <SearchHighlightText text={number} searchHighlight={numberMatch} />
          {otherNumbers.length > 0 && <OtherNumbersPopover numbers={otherNumbers} />}
        </NumberLine>
      )}
    </ResultRow>
  );
}

/**
 * Without a label the line starts with the number itself, with no colon before it.
 */
function NumberLine({ label, children }: { label: string | null; children: React.ReactNode }) {
  const { isNetworkOnline } = useNetworkStatus();
  return (
    <span className={clsx(styles.number, !isNetworkOnline && styles.offline)}>
      {label && <span className={styles.numberLabel}>{label}:</span>}
      {children}
    </span>
  );
}

/**
 * The status is given as a word for the spoken label and as an element for the eye. The element
 * exists only on the zel PBX; elsewhere it is undefined, and the row shows the contact's subtitle
 * in its place.
 */
function usePresence(contact: Parameters<typeof useTeamContactStatus>[0]) {
  const { hasZelPbx } = useAccountFeatureFlags();
  const status = useTeamContactStatus(contact);
  const webuser = useTeamWebuser(contact);
  return {
    status,
    word: status && getPresenceStatusLabel(status),
    label: hasZelPbx && status ? <PresenceStatusLabel status={status} /> : undefined,
    statusNote: webuser?.statusNote,
  };
}
