import { useMemo, useState } from 'react';
import { k, t } from '@/i18n';
import type { ContactSearchHit } from '@/renderer/core/crm/integrationPlatformService';
import { stripInvisibleMarks } from '@/renderer/core/numbers/phoneNumbers';
import { setCurrentSlideover, showDialog, useAppDispatch, useDialogState } from '@/renderer/store';
import { CloseButton, DialogShell, type DialogViewProps, useDialogTitleId, useShortcut } from '@/renderer/ui';
import { buildNavigationList } from '../search/navigationList';
import { OmnibarInput } from '../search/OmnibarInput';
import { SearchNotice } from '../search/SearchNotice';
import { useContactSearchQuery } from '../search/useContactSearchQuery';
import { useListKeyboardNavigation } from '../search/useListKeyboardNavigation';
import styles from './AddToContactDialog.module.css';
import { AddToContactDialogResults, LISTBOX_ID, SELECTED_ROW_ID } from './AddToContactDialogResults';

type AddToContactDialogProps = DialogViewProps & { phoneNumber: string };

/** Finds the contact that a number belongs to, and opens it with the number added. */
export function AddToContactDialog({ phoneNumber, closeDialog }: AddToContactDialogProps) {
  const { isAnimatingOut } = useDialogState();
  return (
    <DialogShell type="add-to-contact" animatingOut={isAnimatingOut === 'add-to-contact'}>
      <ContactPicker phoneNumber={phoneNumber} closeDialog={closeDialog} />
    </DialogShell>
  );
}

/** Colleagues are kept by the company, not by the CRM. */
const isChangeable = ({ document }: ContactSearchHit) => document.type !== 'users' && !document.readonly;

function ContactPicker({ phoneNumber, closeDialog }: AddToContactDialogProps) {
  const titleId = useDialogTitleId();
  const dispatch = useAppDispatch();
  const [text, setText] = useState('');
  const [hasFocus, setHasFocus] = useState(false);
  const { data: hits = [], isPlaceholderData, isFetching, error } = useContactSearchQuery(text, 'all');
  const list = useMemo(
    () => buildNavigationList(isPlaceholderData ? [] : hits.filter(isChangeable)),
    [hits, isPlaceholderData],
  );

  const choose = ({ document }: ContactSearchHit) => {
    closeDialog();
    const params = { id: document.id, newPhoneNumber: phoneNumber };
    dispatch(setCurrentSlideover({ type: 'contactEdit', params }));
  };
  const { selectedNode, handleKeyDown } = useListKeyboardNavigation<ContactSearchHit>({
    list,
    onEnter: ({ value }) => choose(value),
    onEscape: (event) => {
      if (text === '') return;
      event.stopPropagation();
      setText('');
    },
  });
  useShortcut('general.omnibar', () => dispatch(showDialog({ type: 'omnibar' })), {
    enableOnFormTags: ['input'],
  });

  const selectedHit = hasFocus ? selectedNode?.value : undefined;
  return (
    <div className={styles.dialog}>
      <OmnibarInput
        value={text}
        onChange={(typed) => setText(stripInvisibleMarks(typed))}
        handleClear={() => setText('')}
        placeholder={t(k.addToContactDialog_input_placeholder)}
        autoFocus
        onKeyDown={handleKeyDown}
        onFocus={() => setHasFocus(true)}
        onBlur={() => setHasFocus(false)}
        listboxId={LISTBOX_ID}
        activeDescendantId={selectedHit && SELECTED_ROW_ID}
        actionBar={
          <header className={styles.header}>
            <h2 id={titleId}>{t(k.addToContactDialog_header)}</h2>
            <CloseButton onClick={closeDialog} />
            <p>{phoneNumber}</p>
          </header>
        }
      />
      {hits.length > 0 ? (
        <AddToContactDialogResults
          hits={hits}
          isChangeable={isChangeable}
          selectedHit={selectedHit}
          onChoose={choose}
        />
      ) : (
        <SearchNotice
          textLength={text.trim().length}
          errorText={error?.message}
          onClearSearch={text.trim() && !isFetching ? () => setText('') : undefined}
        />
      )}
    </div>
  );
}
