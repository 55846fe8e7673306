import { useEffect, useEffectEvent, useRef } from 'react';
import { k, t } from '@/i18n';
import { expectStrayKeys } from '@/renderer/core/guardStrayPresses';
import { appLogger } from '@/renderer/core/logging';
import type { CallLogSession } from '@/renderer/store';
import { useMultiCall } from '@/renderer/telephony/react';
import { isFocusTaken, NoteEditor, offerFocus, Skeleton, useHotkey, useNoteEditor } from '@/renderer/ui';
import { useSessionState } from '../useCallLogSession';

type CallLogNoteEditorProps = {
  session: CallLogSession;
  partyName: string;
  /** Returns whether the review was counting down. */
  stopCountdown: () => boolean;
};

export function CallLogNoteEditor({ session, partyName, stopCountdown }: CallLogNoteEditorProps) {
  const { sessionId } = session.identifier;
  const isLoading = useSessionState(session, 'noteLoading');
  const isPushing = useSessionState(session, 'isPushing');
  const { editor, ref } = useNoteEditor({
    id: sessionId,
    content: useSessionState(session, 'note'),
    placeholder: t(k.call_textInput_writeANote_placeholder, partyName),
    editable: !isLoading && !isPushing,
    onUpdate: (html) => {
      session.setNote(html);
      if (stopCountdown()) appLogger.info('User is typing a note. Pausing post call review countdown.');
    },
  });

  const { activeCall } = useMultiCall();
  const hasNextCall = !!activeCall && activeCall.inboxEventIdentifier.docId !== sessionId;
  const hasGoneOn = useRef(false);
  /** The caret has come by itself, and nobody has used it. */
  const isCaretUnused = useRef<boolean>(undefined);
  const handleTab = (event: KeyboardEvent) => {
    isCaretUnused.current = false;
    // Where the log loads slowly, whoever goes on by keyboard isn't called back.
    if (isLoading) hasGoneOn.current = true;
    // Whoever stops the countdown wants to write, and stays in the note if the ended call's card has led back there.
    if (!stopCountdown() || hasNextCall || (isFocusTaken() && !editor?.isFocused)) return;
    event.preventDefault();
    editor?.commands.focus('end');
  };
  useHotkey('tab, shift+tab', handleTab, { enableOnFormTags: true, enableOnContentEditable: true });

  const takeFocus = useEffectEvent(() => {
    const staysAway = hasNextCall || hasGoneOn.current;
    hasGoneOn.current = false;
    if (!editor || staysAway) return;
    const { dom } = editor.view;
    isCaretUnused.current ??= true;
    const use = () => {
      isCaretUnused.current = false;
    };
    dom.addEventListener('keydown', use, { once: true });
    dom.addEventListener('mousedown', use, { once: true });
    // The question about an older note may still be closing.
    if (isFocusTaken()) return offerFocus(dom);
    editor.commands.focus('end');
    // In a narrow window the call card lies on it.
    dom.scrollIntoView({ block: 'nearest' });
  });
  useEffect(() => {
    if (editor && !isLoading && !isPushing) takeFocus();
  }, [editor, isLoading, isPushing]);

  // The next call is answered by a single key, which would land in the note.
  const giveWay = useEffectEvent(() => {
    if (!editor?.isFocused || !isCaretUnused.current) return;
    expectStrayKeys();
    editor.view.dom.blur();
  });
  useEffect(() => {
    if (hasNextCall) giveWay();
  }, [hasNextCall]);

  if (isLoading) return <Skeleton type="block" height={82} />;
  return <NoteEditor editor={editor} ref={ref} />;
}
