/*
 * Renders a floating toolbar of formatting buttons for the editor it is given. The list of formats
 * drives both directions: the editor's state is mapped to one pressed flag per format, and a click
 * runs that format's command on the editor. The flags reach their buttons by position, so both
 * must be mapped from the same list in the same order.
 */
import { type Editor, useEditorState } from '@tiptap/react';
import { BubbleMenu } from '@tiptap/react/menus';
import { useCallback, useRef } from 'react';
import { createPortal } from 'react-dom';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { ButtonSize, ButtonType } from '../controls/button/buttonTypes';
import { IconButton } from '../controls/button/IconButton';
import styles from './EditorToolbar.module.css';

/**
 * `name` is what `isActive` is asked about, `command` is the method called on the command chain.
 * `as const` keeps the command names literal, so that indexing the chain with them type-checks.
 */
const FORMATS = [
  { name: 'bold', command: 'toggleBold', label: k.global_note_bold_label, Icon: Icons.TextBold },
  { name: 'italic', command: 'toggleItalic', label: k.global_note_italic_label, Icon: Icons.TextItalic },
  {
    name: 'underline',
    command: 'toggleUnderline',
    label: k.global_note_underline_label,
    Icon: Icons.TextUnderline,
  },
  {
    name: 'strike',
    command: 'toggleStrike',
    label: k.global_note_strike_label,
    Icon: Icons.TextStrikethrough,
  },
  {
    name: 'orderedList',
    command: 'toggleOrderedList',
    label: k.global_note_orderedList_label,
    Icon: Icons.ListNumbered,
  },
  {
    name: 'bulletList',
    command: 'toggleBulletList',
    label: k.global_note_bulletList_label,
    Icon: Icons.ListBulleted,
  },
] as const;

/**
 * Kept outside the component, so that each render passes the same object.
 */
const PLACEMENT = { offset: 2, shift: { crossAxis: true, padding: 8 } } as const;

export function EditorToolbar({ editor }: { editor: Editor }) {
  const activeFormats = useEditorState({
    editor,
    // A destroyed editor is not asked; every button then counts as not pressed.
    selector: ({ editor }) => FORMATS.map(({ name }) => !editor.isDestroyed && editor.isActive(name)),
  });
  // Outside the note box, which would clip it. The toolbar stays while the focus is in its parent, so it gets its own.
  const host = useRef<HTMLDivElement>(null);
  // Reads the ref when it is called, not during rendering, when the portal's element is not
  // mounted yet.
  const getHost = useCallback(() => host.current ?? document.body, []);
  return createPortal(
    <div ref={host}>
      <BubbleMenu
        editor={editor}
        appendTo={getHost}
        options={PLACEMENT}
        className={styles.toolbar}
        role="toolbar"
      >
        {FORMATS.map(({ command, label, Icon }, index) => (
          <IconButton
            key={command}
            icon={<Icon />}
            ariaLabel={t(label)}
            aria-pressed={activeFormats[index]}
            tooltip={false}
            buttonSize={ButtonSize.MICRO}
            buttonType={ButtonType.QUIET}
            onClick={() => editor.chain().focus()[command]().run()}
          />
        ))}
      </BubbleMenu>
    </div>,
    document.body,
  );
}
