import { localizeContactNumber } from '@/renderer/contacts/contactPhoneNumbers';
import { getPhoneNumberLabelText } from '@/renderer/contacts/phoneNumberLabels';
import { useCurrentUser } from '@/renderer/core/session';
import { Badge, SearchHighlightText, Tooltip } from '@/renderer/ui';
import type { FoundPhoneNumber } from '../omnibarTypes';
import styles from './OtherNumbersPopover.module.css';

/** How many further numbers a contact has, and on hover which. */
export function OtherNumbersPopover({ numbers }: { numbers: FoundPhoneNumber[] }) {
  const region = useCurrentUser().getPhoneNumberRegion();
  const list = (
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
  return (
    <Tooltip content={list} placement="bottom" usePortal>
      <Badge label={`+${numbers.length}`} className={styles.badge} />
    </Tooltip>
  );
}
