import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { getDisplayNameForNumber } from '@/renderer/core/crm/getDisplayNameForNumber';
import type { InboxEvent, InboxEventDocumentation, InboxEventIdentifier } from '@/renderer/data';
import {
  type AppDispatch,
  type RootState,
  type SlideOverParams,
  setCurrentSlideover,
  useAppDispatch,
  useCurrentUser,
} from '@/renderer/store';
import { MenuItem, SlideOverSection } from '@/renderer/ui';
import { SectionMenu } from '../detail/SectionMenu';
import { useEventOwner } from '../detail/useEventOwner';
import { TodoCheckbox } from '../thread/ai/TodoCheckbox';
import { useInboxActions } from '../useInboxActions';
import { todosToText, transcriptToText } from './aiTexts';
import styles from './ResultSections.module.css';
import { copyResult, deleteResult } from './resultActions';
import { TranscriptList } from './TranscriptList';

type TodosSectionProps = {
  identifier: InboxEventIdentifier;
  actionItem: InboxEventDocumentation['actionItem'];
};

/**
 * The menu copies the list as it was at the last render, and the deletion needs only the
 * identifier. An actionItem without items leaves an empty section, so the caller checks for items
 * beforehand.
 */
export function TodosSection({ identifier, actionItem }: TodosSectionProps) {
  const { confirmDeletion } = useInboxActions();
  const menu = (
    <CopyDeleteMenu
      onCopy={() => copyResult('todos', todosToText(actionItem))}
      onDelete={() =>
        confirmDeletion(t(k.callDetail_confirmDialog_deleteTodos_text), 'Could not delete todos', () =>
          deleteResult('todos', identifier),
        )
      }
    />
  );
  return (
    <SlideOverSection headline={t(k.global_feature_todos_label)} action={menu}>
      <div className={styles.todos}>
        {actionItem?.items?.map((item) => (
          <TodoCheckbox key={item.id} inboxEventIdentifier={identifier} item={item} />
        ))}
      </div>
    </SlideOverSection>
  );
}

/**
 * The identifier names the document to delete from, while inboxEvent supplies what is shown; both
 * must belong to the same call.
 */
type TranscriptSectionProps = {
  identifier: InboxEventIdentifier;
  inboxEvent: InboxEvent;
  contact: ContactRecord | null;
};

export function TranscriptSection({
  identifier,
  inboxEvent: { call, documentation, owner },
  contact,
}: TranscriptSectionProps) {
  const dispatch = useAppDispatch();
  const { confirmDeletion } = useInboxActions();
  // Falls back to an empty string when no owner is found, because the copied text and the list
  // both take the name as a string.
  const ownName = useEventOwner(owner)?.name ?? '';
  // The contact and the number are both passed, along with the user's region for the number. The
  // result is used for the list and for the copied text, so the two name the other party alike.
  const remoteName = getDisplayNameForNumber(
    call.remotePhoneNumber,
    contact,
    useCurrentUser().getPhoneNumberRegion(),
  );
  const transcription = documentation?.transcription;

  // The deletion is awaited first: if it rejects, the detail is left as it is and the error goes
  // on to confirmDeletion, which was given this function.
  async function deleteTranscript() {
    await deleteResult('transcription', identifier);
    // The tab that says what has become of the transcript.
    const activeTab = 'ci';
    // Sets the same event with a fresh activeTab, and passes contactId and owner again because the
    // new params replace the old ones.
    dispatch(reopenDetail({ inboxEventIdentifier: identifier, contactId: contact?.id, owner, activeTab }));
  }

  const menu = (
    <CopyDeleteMenu
      onCopy={() => copyResult('transcription', transcriptToText(ownName, remoteName, transcription))}
      onDelete={() =>
        confirmDeletion(
          t(k.callTranscriptionView_confirmDialog_deleteTranscriptions_text),
          'Could not delete call transcriptions',
          deleteTranscript,
        )
      }
    />
  );
  return (
    <SlideOverSection headline={t(k.callList_tab_transcript_label)} action={menu}>
      <TranscriptList
        callStartedAt={call.startedAt.toMillis()}
        transcriptions={transcription?.items ?? []}
        onParticipantName={ownName}
        remoteParticipantName={remoteName}
      />
    </SlideOverSection>
  );
}

/** Not over what has taken the detail's place meanwhile. */
const reopenDetail =
  (params: SlideOverParams['inboxEventDetail']) => (dispatch: AppDispatch, getState: () => RootState) => {
    // Read when the thunk runs, after the deletion has finished. State taken at the time of the
    // click could miss that the user has closed the detail or opened another one.
    const { slideover } = getState();
    // The type is checked first, as only then do the params have an inboxEventIdentifier. If the
    // transcript of call 'a' was deleted and the detail now shows 'b', the docIds differ and
    // nothing is dispatched.
    const isOpen =
      slideover.currentSlideover?.type === 'inboxEventDetail' &&
      slideover.currentSlideover.params.inboxEventIdentifier.docId === params.inboxEventIdentifier.docId;
    if (isOpen) dispatch(setCurrentSlideover({ type: 'inboxEventDetail', params }));
  };

/**
 * Shared by both sections and free of any knowledge of the result type; the callbacks carry what
 * to copy or delete.
 */
const CopyDeleteMenu = ({ onCopy, onDelete }: { onCopy: () => void; onDelete: () => void }) => (
  <SectionMenu>
    <MenuItem animate onClick={onCopy}>
      <Icons.Copy size={16} />
      {t(k.global_button_copy_label)}
    </MenuItem>
    <MenuItem critical onClick={onDelete}>
      <Icons.Delete size={16} />
      {t(k.global_button_delete_label)}
    </MenuItem>
  </SectionMenu>
);
