/*
 * Shows a badge with the count of a contact's further numbers, such as "+2" for two, and a tooltip
 * that lists them with their labels. The caller decides whether there is anything to show; an
 * empty list would give "+0".
 */
import type { FoundPhoneNumber } from '@/renderer/contacts/search/searchResults';
import { localizeContactNumber } from '@/renderer/core/crm/contactPhoneNumbers';
import { getPhoneNumberLabelText } from '@/renderer/core/numbers/phoneNumberLabels';
import { useCurrentUser } from '@/renderer/store';
import { Badge, SearchHighlightText, Tooltip } from '@/renderer/ui';
import styles from './OtherNumbersPopover.module.css';

/** How many further numbers a contact has, and on hover which. */
export const OtherNumbersPopover = ({ numbers }: { numbers: FoundPhoneNumber[] }) => (
  <Tooltip content={<NumberList numbers={numbers} />} placement="bottom" usePortal>
    <Badge label={`+${numbers.length}`} className={styles.badge} />
  </Tooltip>
);

/**
 * Numbers are written in the format of the user's region. Only the first match of each is marked,
 * and a number without a match passes undefined as its highlight.
 */
function NumberList({ numbers }: { numbers: FoundPhoneNumber[] }) {
  const region = useCurrentUser().getPhoneNumberRegion();
  return (
    <span className={styles.list}>
      {numbers.map((number) => (
        <span key={number.id} className={styles.number}>
          <span>{getPhoneNumberLabelText(number.label, number.type)}:</span>
          <SearchHighlightText
            text={localizeContactNumber(number, region)}
            searchHighlight={number.matches[0]}
          />
        </span>
      ))}
    </span>
  );
}
