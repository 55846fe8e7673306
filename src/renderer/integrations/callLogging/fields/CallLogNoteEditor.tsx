import { useEffect, useRef } from 'react';
import { k, t } from '@/i18n';
import type { CallLogSession } from '@/renderer/store';
import { NoteEditor, useHotkey, useNoteEditor } from '@/renderer/ui';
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

  // Where the log loads slowly, whoever goes on by keyboard isn't called back.
  const hasGoneOn = useRef(false);
  const goOn = () => {
    hasGoneOn.current = true;
  };
  useHotkey('tab, shift+tab', goOn, { enabled: isLoading });

  useEffect(() => {
    if (!editor || isLoading || isPushing) return;
    const timer = setTimeout(() => {
      // Somebody who is quicker keeps the caret where they put it.
      const isFocusTaken =
        hasGoneOn.current ||
        document.activeElement?.closest(
          'input, textarea, [role="textbox"], [role="dialog"], [role="listbox"], [role="menu"]',
        );
      hasGoneOn.current = false;
      if (isFocusTaken || editor.isDestroyed) return;
      editor.commands.focus('end');
      // In a narrow window the call card lies on it.
      editor.view.dom.scrollIntoView({ block: 'nearest' });
    }, FOCUS_DELAY_MS);
    return () => clearTimeout(timer);
  }, [editor, isLoading, isPushing]);

  return <NoteEditor editor={editor} ref={ref} />;
}
