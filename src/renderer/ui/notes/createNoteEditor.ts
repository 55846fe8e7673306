import { Editor, type EditorOptions } from '@tiptap/react';
import StarterKit from '@tiptap/starter-kit';
import styles from './RichText.module.css';

export function createNoteEditor(options: Partial<EditorOptions>): Editor {
  return new Editor({
    ...options,
    // A trailing node would turn a mere click into a note that ends in a list into a change.
    extensions: [StarterKit.configure({ heading: false, trailingNode: false, link: { openOnClick: false } })],
    injectCSS: false,
    editorProps: {
      // With a tab index it keeps the focus while a push makes it read-only.
      attributes: { class: styles.text ?? '', role: 'textbox', 'aria-multiline': 'true', tabindex: '0' },
      // As a DOM event, because a read-only editor gets no `handleKeyDown`.
      handleDOMEvents: {
        keydown: (view, event) => {
          // Leads on through the page. In a list it would change a note that somebody only passes through.
          if (event.key === 'Tab') return true;
          if (event.key !== 'Escape' || event.isComposing) return false;
          event.stopPropagation();
          view.dom.blur();
          // Such as the slide-over around it: nowhere, Tab would start over at the top of the page.
          view.dom.closest<HTMLElement>('[tabindex="-1"]')?.focus({ preventScroll: true });
          return true;
        },
      },
      // This combination submits the surrounding form; it must not add a line break on its way there.
      handleKeyDown: (_view, event) => event.key === 'Enter' && (event.ctrlKey || event.metaKey),
    },
  });
}
