import clsx from 'clsx';
import { type ReactNode, useId } from 'react';
import { k, t } from '@/i18n';
import { Icons, SolidIcons } from '@/renderer/assets/icons';
import { useMultiCall } from '@/renderer/telephony/react';
import { ButtonSize, ButtonType, IconButton, ignoreRepeatClick, useNetworkStatus } from '@/renderer/ui';
import { OmnibarElementId, type OmnibarSearchType } from '../omnibarTypes';
import styles from './ResultRow.module.css';

export type ResultRowProps = {
  searchType: OmnibarSearchType;
  /** What a click would call. */
  number?: string;
  label: string;
  dialLabel: string;
  isSelected?: boolean;
  hasKeyboardFocus?: boolean;
  /** The row heads the detail pane: nothing happens on a click, and its button closes the pane. */
  detailMode?: boolean;
  onClick?: () => void;
  /** Opens the details, or closes them in detail mode. */
  onDetailClick: () => void;
  /** The place in a list of which only a part is drawn. */
  position?: { 'aria-posinset': number; 'aria-setsize': number };
  children: ReactNode;
};

/** What all results share: a wide button that calls, and a small one for everything else. */
export function ResultRow({
  searchType,
  number,
  label,
  dialLabel,
  isSelected = false,
  hasKeyboardFocus = false,
  detailMode = false,
  onClick,
  onDetailClick,
  position,
  children,
}: ResultRowProps) {
  const ownId = useId();
  const { canDial } = useMultiCall();
  const { isNetworkOnline } = useNetworkStatus();
  const isDisabled = searchType !== 'addParticipant' && !!number && !canDial(number);
  const DialIcon = searchType === 'addParticipant' ? Icons.DesktopForwarded : SolidIcons.Call;
  return (
    <div
      // The keys are the text field's, which names the selected row.
      tabIndex={-1}
      role="option"
      id={isSelected ? OmnibarElementId.ACTIVE_ITEM : ownId}
      aria-selected={isSelected}
      aria-disabled={isDisabled || undefined}
      aria-label={label}
      {...position}
      className={clsx(
        styles.row,
        isSelected && styles.selected,
        isSelected && hasKeyboardFocus && styles.keyboardFocus,
        detailMode && styles.displayOnly,
      )}
    >
      <button
        type="button"
        tabIndex={-1}
        aria-label={dialLabel}
        disabled={isDisabled}
        className={styles.dialButton}
        onClick={onClick && ignoreRepeatClick(onClick)}
      >
        {children}
        {number && (
          <DialIcon size={16} className={clsx(styles.dialIcon, !isNetworkOnline && styles.offline)} />
        )}
      </button>
      <IconButton
        tabIndex={-1}
        buttonType={ButtonType.QUIET}
        buttonSize={ButtonSize.SMALL}
        icon={detailMode ? <Icons.Close size={16} /> : <Icons.NavigateNext size={16} />}
        ariaLabel={t(k.global_text_details)}
        tooltip={false}
        onClick={ignoreRepeatClick(onDetailClick)}
      />
    </div>
  );
}
