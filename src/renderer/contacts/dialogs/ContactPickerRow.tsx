import { type ReactNode, useEffect, useId, useRef } from 'react';
import { getContactDisplayName } from '@/renderer/core/crm/contactNames';
import type { ContactSearchHit } from '@/renderer/core/crm/integrationPlatformService';
import { ignoreRepeatClick } from '@/renderer/ui';
import { ContactProfile } from '../rows/ContactProfile';
import styles from '../rows/contactRow.module.css';

type ContactPickerRowProps = {
  hit: ContactSearchHit;
  /** The id by which the text field names the selected row; none for the others. */
  selectedId?: string;
  hasKeyboardFocus: boolean;
  onClick?: () => void;
  children: ReactNode;
};

export function ContactPickerRow({
  hit,
  selectedId,
  hasKeyboardFocus,
  onClick,
  children,
}: ContactPickerRowProps) {
  const ownId = useId();
  const row = useRef<HTMLButtonElement>(null);
  useEffect(() => {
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
      aria-label={getContactDisplayName(hit.document).title}
      data-keyboard-focus={hasKeyboardFocus || undefined}
      className={styles.row}
      onClick={onClick && ignoreRepeatClick(onClick)}
    >
      <ContactProfile contact={hit.document} highlight={hit.highlights.find(({ path }) => path === 'name')} />
      {children}
    </button>
  );
}
