/*
 * Puts the DOM element of an editor created elsewhere into a scrollable box, with the formatting
 * toolbar beside it. React renders only an empty container; a layout effect attaches the editor's
 * element and takes it out again when the editor changes. Clicks on the box around the text move
 * the focus into the editor.
 */
import type { Editor } from '@tiptap/react';
import clsx from 'clsx';
import { type MouseEvent, type ReactNode, type Ref, useLayoutEffect, useRef } from 'react';
import { ScrollContainer } from '../controls/display/ScrollContainer';
import { lazyView } from '../lazyView';
import styles from './NoteEditor.module.css';

const EditorToolbar = lazyView(async () => (await import('./EditorToolbar')).EditorToolbar);

type NoteEditorProps = {
  /** From `useNoteEditor`; null while the editor library loads. */
  editor: Editor | null;
  children?: ReactNode;
  className?: string;
  contentClassName?: string;
  ref?: Ref<HTMLDivElement>;
};

export function NoteEditor({ editor, children, className, contentClassName, ref }: NoteEditorProps) {
  const contentRef = useRef<HTMLDivElement>(null);
  const isAlive = editor !== null && !editor.isDestroyed;

  useLayoutEffect(() => {
    if (!editor || editor.isDestroyed) return;
    // Held in a variable because the cleanup can run after `useNoteEditor` has destroyed the
    // editor.
    const { dom } = editor.view;
    contentRef.current?.append(dom);
    return () => dom.remove();
  }, [editor]);

  const focusEditor = ({ target }: MouseEvent) => {
    // Controls keep their own focus, and editable text places its own caret. React also passes on
    // clicks from the toolbar's portal, so its buttons are let through here too.
    const isOnControl =
      target instanceof Element && target.closest('button, input, [contenteditable="true"]');
    if (isAlive && !isOnControl) editor.commands.focus();
  };

  return (
    <div className={clsx(styles.column, className)}>
      {/* biome-ignore lint/a11y: only widens the mouse target of the text box, which the keyboard reaches itself */}
      <div ref={ref} className={styles.box} onClick={focusEditor}>
        <ScrollContainer gutter="right" className={styles.scroller}>
          {isAlive && <EditorToolbar editor={editor} />}
          <div ref={contentRef} className={clsx(styles.content, contentClassName)} />
        </ScrollContainer>
        {children}
        <svg className={styles.grip} width="7" height="7" viewBox="0 0 7 7" aria-hidden="true">
          <path d="M6.5 .5l-6 6M6.5 4L4 6.5" />
        </svg>
      </div>
    </div>
  );
}
