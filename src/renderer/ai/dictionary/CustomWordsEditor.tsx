/*
 * Edits the account's dictionary as a list in which each word has its own text field, switch and
 * delete button. The rows are the stored words, followed by words added here that the store
 * doesn't hold yet. Typing goes through a draft to `saveCustomWord`, the switch to
 * `setCustomWordEnabled`, and deletion through a confirmation to `deleteCustomWord`. Adding is
 * possible only once the settings have loaded, and a failed load shows a retry in place of the
 * list.
 */
import { useState } from 'react';
import { k, t } from '@/i18n';
import type { CustomWord } from '@/renderer/data';
import {
  deleteCustomWord,
  retryAccountSettings,
  saveCustomWord,
  setCustomWordEnabled,
  useAccountSettings,
  useAppDispatch,
  useCurrentUser,
} from '@/renderer/store';
import {
  InlineBanner,
  NotificationTone,
  SettingsSection,
  Switch,
  TextInput,
  useAttempt,
  useConfirmDialog,
  useOptimisticValue,
} from '@/renderer/ui';
import { EditableItem, EditableItemList } from '../shared/EditableItemList';
import { LoadError } from '../shared/LoadError';
import { useDraft } from '../shared/useDraft';
import styles from './CustomWordsEditor.module.css';

const SAVE_DELAY_MS = 400;

/** The account's dictionary. Each item is saved by itself, so colleagues can work on it at the same time. */
export function CustomWordsEditor() {
  const dispatch = useAppDispatch();
  const { masterSipId: accountId } = useCurrentUser();
  const { customWords, status } = useAccountSettings();
  const attempt = useAttempt();
  const [addedId, setAddedId] = useState<string>();
  // Shown, and typed into, before the listener brings them.
  const [added, setAdded] = useState<CustomWord[]>([]);
  // Ids decide what is still awaited. The rows are keyed by id too, so a row stays mounted when
  // its word moves from the local list to the stored one.
  const awaited = added.filter(({ id }) => !customWords.some((word) => word.id === id));
  // Setting state while rendering ends after one more pass: with a and b added and a now stored, 1
  // < 2 reduces the list to b, and the next render compares 1 with 1.
  if (awaited.length < added.length) setAdded(awaited);
  const forget = (wordId: string) => setAdded((words) => words.filter(({ id }) => id !== wordId));

  // The empty word is listed before it is written, so typing can begin at once; if the write
  // fails, its row is taken out again.
  async function add() {
    const word = { id: crypto.randomUUID(), value: '', enabled: false };
    setAddedId(word.id);
    setAdded([...awaited, word]);
    if (!(await attempt('Could not add a dictionary item', () => saveCustomWord(accountId, word, true)))) {
      forget(word.id);
    }
  }

  return (
    <>
      <InlineBanner
        tone={NotificationTone.WARNING}
        message={t(k.settingsLabs_settings_custom_words_settings_banner_text)}
      />
      <SettingsSection title={t(k.settingsLabs_settings_custom_words_settings_list_title)}>
        {status === 'failed' ? (
          <LoadError onRetry={() => dispatch(retryAccountSettings())} />
        ) : (
          <EditableItemList
            addLabel={t(k.settingsLabs_settings_custom_words_settings_add_words)}
            addItem={status === 'loaded' ? add : undefined}
          >
            {[...customWords, ...awaited].map((word) => (
              <CustomWordItem
                key={word.id}
                accountId={accountId}
                word={word}
                isNew={awaited.includes(word)}
                autoFocus={word.id === addedId}
                onDeleted={() => forget(word.id)}
              />
            ))}
          </EditableItemList>
        )}
      </SettingsSection>
    </>
  );
}

type CustomWordItemProps = {
  accountId: string;
  word: CustomWord;
  /** The listener hasn't brought it yet. */
  isNew: boolean;
  autoFocus: boolean;
  onDeleted: () => void;
};

function CustomWordItem({ accountId, word, isNew, autoFocus, onDeleted }: CustomWordItemProps) {
  const askToConfirm = useConfirmDialog();
  const attempt = useAttempt();
  const { id: uid } = useCurrentUser();
  const text = useDraft(word.value, {
    key: `${uid}/${word.id}`,
    delayMs: SAVE_DELAY_MS,
    // Emptying the text also stores the word as switched off, in line with the switch, which is
    // disabled without text.
    save: (value) => saveCustomWord(accountId, { id: word.id, value, enabled: value !== '' }, isNew),
    logMessage: 'Could not save a dictionary item',
  });
  // While the draft differs from the stored text, the switch shows what saving will store: typing
  // `fax` into an empty, disabled word shows it on at once.
  const [isEnabled, setIsEnabled] = useOptimisticValue(
    text.value === word.value ? word.enabled : text.value !== '',
    // Typed text switches its item on, so it has to go first.
    (enabled) => text.flush().then(() => setCustomWordEnabled(accountId, word.id, enabled)),
    { logMessage: 'Could not switch a dictionary item' },
  );

  async function remove() {
    const deleteStored = () =>
      attempt('Could not delete a dictionary item', () => deleteCustomWord(accountId, word.id));
    // A word that is still only in the local list has to leave that list too, but not before the
    // removal reports success, else a failed one would hide the row.
    if (await text.remove(deleteStored)) onDeleted();
  }
  const confirmDeletion = () =>
    askToConfirm({
      text: t(k.settingsLabs_settings_custom_words_settings_delete_text),
      critical: true,
      onAction: remove,
    });

  const label = t(k.settingsLabs_settings_custom_words_settings_input_ariaLabel);
  return (
    <EditableItem
      deleteLabel={t(k.settingsLabs_settings_custom_words_settings_delete_button_text)}
      onDelete={confirmDeletion}
    >
      <div className={styles.word}>
        <Switch
          aria-label={text.value || label}
          checked={isEnabled}
          disabled={!text.value}
          onChange={setIsEnabled}
        />
        <TextInput ariaLabel={label} value={text.value} autoFocus={autoFocus} onChange={text.edit} />
      </div>
    </EditableItem>
  );
}
