/*
 * Shows one search result with its actions, grouped under headings. The pane holds no selection of
 * its own: the caller passes the label of the selected action, and the button with that label
 * marks itself, takes the active id and scrolls into view. A click runs the action with the
 * trigger 'click'. The buttons are out of the tab order, as keyboard selection arrives through the
 * props.
 */
import clsx from 'clsx';
import { useEffect, useRef } from 'react';
import { k, t } from '@/i18n';
import { Icons, SolidIcons } from '@/renderer/assets/icons';
import { keepInputFocus } from '@/renderer/contacts/search/keepInputFocus';
import { type ResultField, SearchElementId } from '@/renderer/contacts/search/searchResults';
import { ignoreRepeatClick, ScrollContainer, Tooltip } from '@/renderer/ui';
import type { OmnibarSearchType } from '../resolveOmnibarParams';
import { OmnibarResultRow } from '../results/OmnibarResultRow';
import type { DetailAction } from './buildOmnibarDetailActions';
import styles from './OmnibarDetailPane.module.css';

type OmnibarDetailPaneProps = {
  searchType: OmnibarSearchType;
  field: ResultField;
  actions: DetailAction[];
  /**
   * Matched against the label of each action, not its visible text. Undefined means that no row is
   * selected.
   */
  selectedLabel?: string;
  hasKeyboardFocus: boolean;
  onClose: () => void;
};

const headings = {
  numbers: k.omnibar_detail_section_numbers,
  manage: k.omnibar_detail_section_manage,
  showIn: k.omnibar_detail_section_showIn,
};
/**
 * Sets the order of the groups on screen. The actions should arrive in the same order, or a
 * selection that moves through the array would jump between groups.
 */
const sections = ['numbers', 'manage', 'showIn'] as const;

/** Everything that can be done with one result. */
export function OmnibarDetailPane({
  searchType,
  field,
  actions,
  selectedLabel,
  hasKeyboardFocus,
  onClose,
}: OmnibarDetailPaneProps) {
  return (
    <>
      <div className={styles.header}>
        <OmnibarResultRow searchType={searchType} field={field} detailMode onDetailClick={onClose} />
      </div>
      <ScrollContainer gutter="only-when-needed" className={styles.scroller}>
        <div
          role="listbox"
          onMouseDown={keepInputFocus}
          tabIndex={-1}
          id={SearchElementId.DETAIL_LISTBOX}
          aria-label={t(k.omnibar_results_ariaLabel)}
          className={styles.list}
        >
          {sections.map((section) => {
            // Filtering keeps the order within a section. A section without actions renders
            // nothing, not even its heading: a bare number, for instance, has no 'numbers' group.
            const entries = actions.filter((action) => action.section === section);
            return (
              entries.length > 0 && (
                // biome-ignore lint/a11y/useSemanticElements: a list box takes groups, but no fieldsets
                <div key={section} role="group" aria-label={t(headings[section])} className={styles[section]}>
                  <div aria-hidden="true" className={styles.heading}>
                    {t(headings[section])}
                  </div>
                  {entries.map((action) => (
                    <ActionButton
                      key={action.label}
                      action={action}
                      isSelected={action.label === selectedLabel}
                      hasKeyboardFocus={hasKeyboardFocus}
                    />
                  ))}
                </div>
              )
            );
          })}
        </div>
      </ScrollContainer>
    </>
  );
}

type ActionButtonProps = { action: DetailAction; isSelected: boolean; hasKeyboardFocus: boolean };

function ActionButton({ action, isSelected, hasKeyboardFocus }: ActionButtonProps) {
  const button = useRef<HTMLButtonElement>(null);
  // With 'nearest' the list moves only as far as needed, and not at all when the row is already in
  // full view, so selecting visible rows causes no jumps.
  useEffect(() => {
    if (isSelected) button.current?.scrollIntoView({ block: 'nearest' });
  }, [isSelected]);

  const { section, icon, numberLabel, text, ariaLabel, refusal, isDisabled, run } = action;
  // Uses aria-disabled instead of disabled, so that the button still gets pointer events and stays
  // available to assistive technology. The click handler therefore has to be left out by hand.
  // Only the click is held back here; other callers of run must check isDisabled themselves. A
  // refusal takes the place of the usual aria-label, so the reason is read out too.
  const entry = (
    <button
      ref={button}
      type="button"
      role="option"
      tabIndex={-1}
      id={isSelected ? SearchElementId.DETAIL_ACTIVE_ITEM : undefined}
      aria-selected={isSelected}
      aria-disabled={isDisabled}
      aria-label={refusal ?? ariaLabel}
      className={clsx(
        styles.action,
        isSelected && styles.selected,
        isSelected && hasKeyboardFocus && styles.keyboardFocus,
      )}
      onClick={isDisabled ? undefined : ignoreRepeatClick(() => run('click'))}
    >
      {icon && <span className={styles.icon}>{icon}</span>}
      {section === 'numbers' && (
        <span className={styles.numberLabel}>{numberLabel && `${numberLabel}:`}</span>
      )}
      <span className={styles.text}>{text}</span>
      {section === 'numbers' && <SolidIcons.Call size={16} className={styles.dialIcon} />}
      {section === 'showIn' && <Icons.ArrowRight size={16} className={styles.arrow} />}
    </button>
  );
  if (!refusal) return entry;
  return (
    <Tooltip content={refusal} placement="bottom" offset={-10} usePortal className={styles.refused}>
      {entry}
    </Tooltip>
  );
}
