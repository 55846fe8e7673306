/*
 * Shows the note of a past call, either in an editor with a menu to copy or delete it, or as plain
 * reading text. The text comes from the store; what is typed is dispatched as `editNote` and
 * returns from there as the editor's content. Deleting asks first and then empties the editor, not
 * the store. The read-only section takes any headline and text, so it is not bound to notes.
 */
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import {
  type CallLogIdentifier,
  EMPTY_NOTE,
  editNote,
  useAppDispatch,
  useAppSelector,
} from '@/renderer/store';
import {
  CopyButton,
  copyToClipboard,
  Menu,
  NoteEditor,
  NoteViewer,
  SlideOverSection,
  useConfirmDialog,
  useNoteEditor,
} from '@/renderer/ui';

type CallLogNoteSectionProps = { callLogIdentifier: CallLogIdentifier; isEditable: boolean };

/** The note of a past call. Changes stay in the store until they are pushed. */
export function CallLogNoteSection({ callLogIdentifier, isEditable }: CallLogNoteSectionProps) {
  // The store holds one note at a time, so the text is not looked up by the identifier; the
  // session id only names the editor.
  const content = useAppSelector((state) => state.callLogging.note?.content ?? '');
  if (isEditable) return <EditableNote sessionId={callLogIdentifier.sessionId} content={content} />;
  // Deleting sets `EMPTY_NOTE`, not an empty string, so both count as no note. The editor above is
  // shown even when empty, since a note can be started there.
  if (!content || content === EMPTY_NOTE) return null;
  return <ReadOnlyTextSection headline={t(k.global_note_headline)} content={content} />;
}

function EditableNote({ sessionId, content }: { sessionId: string; content: string }) {
  const dispatch = useAppDispatch();
  const askToConfirm = useConfirmDialog();
  const isLoading = useAppSelector((state) => state.callLogging.noteLoading);
  const isPushing = useAppSelector((state) => state.callLogging.isPushing);
  // Locked while the note is loading and while a push runs, so that typing cannot mix with either.
  const { editor, ref, setContent } = useNoteEditor({
    id: sessionId,
    content,
    placeholder: t(k.global_note_placeholder),
    editable: !isLoading && !isPushing,
    onUpdate: (note) => dispatch(editNote({ note })),
  });

  const askToDelete = () =>
    askToConfirm({
      text: t(k.inboxEventDetail_note_delete_headline),
      critical: true,
      onAction: () => setContent(EMPTY_NOTE),
    });

  // Copying takes the text from the store, so it includes edits that have not been pushed yet.
  const menu = (
    <Menu>
      <Menu.Trigger id="note-editor-context">
        <Icons.ContextMenuAlt />
      </Menu.Trigger>
      <Menu.List align="end">
        <Menu.List.Item animate onClick={() => copyToClipboard(content, true)}>
          <Icons.Copy />
          {t(k.global_button_copy_label)}
        </Menu.List.Item>
        <Menu.List.Item critical onClick={askToDelete}>
          <Icons.Delete />
          {t(k.note_button_deleteNote_alt)}
        </Menu.List.Item>
      </Menu.List>
    </Menu>
  );
  return (
    <SlideOverSection headline={t(k.global_note_headline)} action={menu}>
      <NoteEditor editor={editor} ref={ref} />
    </SlideOverSection>
  );
}

export const ReadOnlyTextSection = ({ headline, content }: { headline: string; content: string }) => (
  <SlideOverSection headline={headline} action={<CopyButton onCopy={() => copyToClipboard(content, true)} />}>
    <NoteViewer note={{ content }} />
  </SlideOverSection>
);
