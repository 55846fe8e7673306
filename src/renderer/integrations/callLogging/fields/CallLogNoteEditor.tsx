import { useEffect } from 'react';
import { k, t } from '@/i18n';
import type { CallLogSession } from '@/renderer/store';
import { NoteEditor, useNoteEditor } from '@/renderer/ui';
import { useSessionState } from '../useCallLogSession';

/** The slide-over has come in by then. */
const FOCUS_DELAY_MS = 250;

type CallLogNoteEditorProps = { session: CallLogSession; partyName: string; onTyping: () => void };

export function CallLogNoteEditor({ session, partyName, onTyping }: CallLogNoteEditorProps) {
  const isLoading = useSessionState(session, 'noteLoading');
  const isPushing = useSessionState(session, 'isPushing');
  const { editor, ref } = useNoteEditor({
    id: session.identifier.sessionId,
    deps: [isLoading],
    content: useSessionState(session, 'note'),
    placeholder: t(k.call_textInput_writeANote_placeholder, partyName),
    editable: !isLoading && !isPushing,
    onUpdate: (html) => {
      session.setNote(html);
      onTyping();
    },
  });

  useEffect(() => {
    if (!editor || isLoading || isPushing) return;
    const timer = setTimeout(() => {
      // Somebody who is quicker keeps the caret where they put it.
      const isFocusTaken = document.activeElement?.closest(
        'input, textarea, [role="textbox"], [role="dialog"], [role="listbox"], [role="menu"]',
      );
      if (isFocusTaken || editor.isDestroyed) return;
      editor.commands.focus('end');
      // In a narrow window the call card lies on it.
      editor.view.dom.scrollIntoView({ block: 'nearest' });
    }, FOCUS_DELAY_MS);
    return () => clearTimeout(timer);
  }, [editor, isLoading, isPushing]);

  return <NoteEditor editor={editor} ref={ref} />;
}
