import clsx from 'clsx';
import { type ReactNode, useId } from 'react';
import { k, t } from '@/i18n';
import { Icons, SolidIcons } from '@/renderer/assets/icons';
import { SearchElementId } from '@/renderer/contacts/search/searchResults';
import { SpokenAs, useNetworkStatus } from '@/renderer/ui';
import type { OmnibarSearchType } from '../resolveOmnibarParams';
import { PointerButton } from './PointerButton';
import styles from './ResultRow.module.css';
import { useIsDialBlocked } from './useIsDialBlocked';

export type ResultRowProps = {
  searchType: OmnibarSearchType;
  /** What a click would call. */
  number?: string;
  label: string;
  /** What tells namesakes apart. */
  description?: string;
  dialLabel: string;
  isSelected?: boolean;
  hasKeyboardFocus?: boolean;
  /** The row heads the detail pane: nothing happens on a click, and its button closes the pane. */
  detailMode?: boolean;
  onClick?: () => void;
  /** Opens the details, or closes them in detail mode. */
  onDetailClick: () => void;
  /** The place in a list of which only a part is drawn. */
  position?: number;
  count?: number;
  children: ReactNode;
};

/** What all results share: a wide button that calls, and a small one for everything else. */
export function ResultRow({
  searchType,
  number,
  label,
  description,
  dialLabel,
  isSelected = false,
  hasKeyboardFocus = false,
  detailMode = false,
  onClick,
  onDetailClick,
  position,
  count,
  children,
}: ResultRowProps) {
  const ownId = useId();
  const { isNetworkOnline } = useNetworkStatus();
  const isDisabled = useIsDialBlocked(searchType)(number);
  const DialIcon = searchType === 'addParticipant' ? Icons.DesktopForwarded : SolidIcons.Call;
  const optionProps = {
    role: 'option',
    'aria-description': description,
    'aria-selected': isSelected,
    'aria-disabled': isDisabled || undefined,
    'aria-posinset': position,
    'aria-setsize': count,
  };
  const buttons = (
    <>
      <PointerButton
        label={dialLabel}
        isDisabled={isDisabled}
        className={styles.dialButton}
        onClick={onClick}
      >
        {children}
        {number && (
          <DialIcon size={16} className={clsx(styles.dialIcon, !isNetworkOnline && styles.offline)} />
        )}
      </PointerButton>
      <PointerButton
        label={t(detailMode ? k.global_button_close_label : k.global_text_details)}
        className={styles.detailButton}
        onClick={onDetailClick}
      >
        {detailMode ? <Icons.Close size={16} /> : <Icons.NavigateNext size={16} />}
      </PointerButton>
    </>
  );
  return (
    <div
      {...(detailMode ? { role: 'group', 'aria-label': label } : optionProps)}
      // The keys are the text field's, which names the selected row.
      id={isSelected ? SearchElementId.ACTIVE_ITEM : ownId}
      className={clsx(
        styles.row,
        isSelected && styles.selected,
        isSelected && hasKeyboardFocus && styles.keyboardFocus,
        detailMode && styles.displayOnly,
      )}
    >
      {detailMode ? buttons : <SpokenAs text={label}>{buttons}</SpokenAs>}
    </div>
  );
}
