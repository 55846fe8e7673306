/*
 * Edits the note of a result and stores it under a write limit. The editor hands its HTML to save;
 * a failure is logged, announced by a notice that is given flush, and thrown on to the editor,
 * whose hasUnsavedText then feeds the question before a reload.
 */
import { k, t } from '@/i18n';
import { isHtmlEmpty } from '@/renderer/core/html';
import { appLogger } from '@/renderer/core/logging';
import { withWriteLimit } from '@/renderer/core/withWriteLimit';
import type { AssistantResult } from '@/renderer/data';
import { updateAssistantResultNote } from '@/renderer/store';
import { NoteEditor, useNoteEditor, useReloadQuestion } from '@/renderer/ui';
import { useUnsavedNotice } from '../../shared/useUnsavedNotice';

export function AssistantResultNoteEditor({ result }: { result: AssistantResult }) {
  const notice = useUnsavedNotice();

  /** Emptying the editor keeps the stored note. A rejection keeps the text unsaved in the editor. */
  async function save(html: string) {
    if (isHtmlEmpty(html)) return;
    try {
      await withWriteLimit(() => updateAssistantResultNote(result, html));
    } catch (error) {
      appLogger.error('Could not update note', error);
      // flush is declared further down, so save must not run before useNoteEditor has returned.
      notice.show(flush);
      throw error;
    }
    // A later success takes back the notice of an earlier failure.
    notice.hide();
    appLogger.info('Note updated');
  }

  const { editor, ref, flush, hasUnsavedText } = useNoteEditor({
    id: result.id,
    content: result.note?.content,
    placeholder: t(k.call_textInput_writeANote),
    editable: true,
    onSave: save,
  });
  useReloadQuestion(hasUnsavedText);
  return <NoteEditor editor={editor} ref={ref} />;
}
