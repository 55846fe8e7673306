/*
 * Draws one search hit as an option of the picker's listbox, with the owner's mark at its end. The
 * row stays out of the tab order; the picker selects it by handing it an id, upon which it scrolls
 * into view.
 */
import { type ReactNode, useEffect, useId, useRef } from 'react';
import { getContactDisplayName } from '@/renderer/core/crm/contactNames';
import type { ContactSearchHit } from '@/renderer/core/crm/integrationPlatformService';
import { getPresenceStatusLabel, ignoreRepeatClick } from '@/renderer/ui';
import { useTeamContactStatus } from '../colleagueStatus';
import { ContactProfile } from '../rows/ContactProfile';
import styles from '../rows/contactRow.module.css';

type ContactPickerRowProps = {
  hit: ContactSearchHit;
  /** The id by which the text field names the selected row; none for the others. */
  selectedId?: string;
  hasKeyboardFocus: boolean;
  /** What the mark at the row's end tells. */
  markText?: string;
  /**
   * Left out for a disabled row, which is then announced as disabled and ignores clicks.
   */
  onClick?: () => void;
  children: ReactNode;
};

export function ContactPickerRow({
  hit,
  selectedId,
  hasKeyboardFocus,
  markText,
  onClick,
  children,
}: ContactPickerRowProps) {
  const { title, subTitle } = getContactDisplayName(hit.document);
  const status = useTeamContactStatus(hit.document);
  // Empty parts are dropped before joining: a subtitle "Sales" without a status but with the mark
  // "Added" reads "Sales, Added". With no part left the attribute is omitted.
  const description = [subTitle, status && getPresenceStatusLabel(status), markText];
  // Identifies the row while it isn't the selected one.
  const ownId = useId();
  const row = useRef<HTMLButtonElement>(null);
  useEffect(() => {
    // With `nearest`, a row that is already fully visible doesn't move the list.
    if (selectedId) row.current?.scrollIntoView({ block: 'nearest' });
  }, [selectedId]);
  return (
    <button
      ref={row}
      type="button"
      role="option"
      tabIndex={-1}
      id={selectedId ?? ownId}
      aria-selected={!!selectedId}
      aria-disabled={!onClick}
      aria-label={title}
      aria-description={description.filter(Boolean).join(', ') || undefined}
      data-keyboard-focus={hasKeyboardFocus || undefined}
      className={styles.row}
      onClick={onClick && ignoreRepeatClick(onClick)}
    >
      <ContactProfile contact={hit.document} highlight={hit.highlights.find(({ path }) => path === 'name')} />
      {children}
    </button>
  );
}
