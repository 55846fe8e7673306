/*
 * Renders search hits as a listbox whose selection is steered from outside: the parent passes the
 * selected hit and the rows only reflect it. Focus is meant to stay in the search input, so rows
 * are left out of the Tab order and the selected one is marked by a fixed id. A click passes its
 * hit to `onChoose`, unless the contact cannot be changed.
 */
import clsx from 'clsx';
import { useEffect, useId, useRef } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { getContactAvatarType, getContactDisplayName } from '@/renderer/core/crm/contactNames';
import type { ContactSearchHit } from '@/renderer/core/crm/integrationPlatformService';
import { ignoreRepeatClick, ProfileBlock, ScrollContainer } from '@/renderer/ui';
import { keepInputFocus } from '../search/keepInputFocus';
import styles from './AddToContactDialog.module.css';

/**
 * Fixed ids, exported so that an element outside the list can refer to the list and its selected
 * row.
 */
export const LISTBOX_ID = 'add-to-contact-listbox';
export const SELECTED_ROW_ID = 'add-to-contact-active-item';

type AddToContactDialogResultsProps = {
  hits: ContactSearchHit[];
  /**
   * A hit that fails this stays visible, but its row gets no click handler and is disabled.
   */
  isChangeable: (hit: ContactSearchHit) => boolean;
  /**
   * Compared by identity, so it has to be one of the objects in `hits`; a copy with the same id
   * would select no row.
   */
  selectedHit?: ContactSearchHit;
  onChoose: (hit: ContactSearchHit) => void;
};

export const AddToContactDialogResults = ({
  hits,
  isChangeable,
  selectedHit,
  onChoose,
}: AddToContactDialogResultsProps) => (
  <ScrollContainer gutter="only-when-needed" className={styles.scroller}>
    <div
      role="listbox"
      tabIndex={-1}
      id={LISTBOX_ID}
      aria-label={t(k.omnibar_results_ariaLabel)}
      onMouseDown={keepInputFocus}
      className={styles.list}
    >
      {hits.map((hit) => (
        <Row
          key={hit.document.id}
          hit={hit}
          isSelected={hit === selectedHit}
          onClick={isChangeable(hit) ? () => onChoose(hit) : undefined}
        />
      ))}
    </div>
  </ScrollContainer>
);

type RowProps = { hit: ContactSearchHit; isSelected: boolean; onClick?: () => void };

function Row({ hit: { document: contact }, isSelected, onClick }: RowProps) {
  // The selected row trades this id for the shared one, which keeps every id in the page unique.
  const ownId = useId();
  const row = useRef<HTMLButtonElement>(null);
  useEffect(() => {
    // With "nearest" a row that is already in view does not move, and a hidden one is scrolled
    // just far enough.
    if (isSelected) row.current?.scrollIntoView({ block: 'nearest' });
  }, [isSelected]);
  const { title, subTitle } = getContactDisplayName(contact);
  return (
    <button
      ref={row}
      type="button"
      role="option"
      tabIndex={-1}
      id={isSelected ? SELECTED_ROW_ID : ownId}
      aria-selected={isSelected}
      aria-label={title}
      disabled={!onClick}
      className={clsx(styles.row, isSelected && styles.selected)}
      onClick={onClick && ignoreRepeatClick(onClick)}
    >
      <ProfileBlock
        title={title}
        subTitle={subTitle}
        avatar={{ type: getContactAvatarType(contact), src: contact.avatarUrl, size: 'xsmall' }}
      />
      <Icons.ArrowRight size={16} />
    </button>
  );
}
