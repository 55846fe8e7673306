import type { Editor } from '@tiptap/react';
import { useCallback, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { sanitizeHtml } from '@/renderer/core/html';
import { ViewLoadError } from '../errors/ViewLoadError';
import { NoteAutosave, type SaveNote } from './NoteAutosave';

type NoteEditorOptions = {
  /** The editor is created anew when this changes; pending text is saved first. */
  id: string;
  /** Later values replace the text unless it has unsaved changes or the user is in the middle of writing. */
  content?: string;
  placeholder?: string;
  /** Its accessible name, where the placeholder asks for something else than what the text is. */
  label?: string;
  editable: boolean;
  autofocus?: boolean;
  initialLastCreated?: number;
  onSave?: SaveNote;
  onFocus?: () => void;
  /** Called at once for every change by the user or by `setContent`. */
  onUpdate?: (html: string) => void;
};

type CreateEditor = typeof import('./createNoteEditor').createNoteEditor;

/** A rich-text editor for `NoteEditor` that saves 500 ms after the last change, on blur and when it goes away. */
export function useNoteEditor(options: NoteEditorOptions) {
  const { id, content = '', placeholder = '', label = placeholder, editable } = options;
  const ref = useRef<HTMLDivElement>(null);
  const autosaveRef = useRef<NoteAutosave>(null);
  const hasTypedSinceFocus = useRef(false);
  const createEditor = useEditorLibrary();
  const [editor, setEditor] = useState<Editor | null>(null);
  const [hasUnsavedText, setHasUnsavedText] = useState(false);
  const [lastUpdated, setLastUpdated] = useState(options.initialLastCreated);
  const getOptions = useEffectEvent(() => options);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the caller says what makes it another note
  useLayoutEffect(() => {
    if (!createEditor) return;
    const { content = '', editable, autofocus, onSave } = getOptions();
    const autosave = new NoteAutosave(onSave, () => {
      setHasUnsavedText(false);
      setLastUpdated(Date.now());
    });
    const created = createEditor({
      // The editor's schema drops unknown elements, but keeps a link's class, target and address.
      content: sanitizeHtml(content),
      editable,
      autofocus: autofocus ? 'end' : false,
      onFocus: () => {
        hasTypedSinceFocus.current = false;
        getOptions().onFocus?.();
      },
      onBlur: () => void autosave.flush(),
      onUpdate: ({ editor }) => {
        if (!editor.isEditable) return;
        const html = editor.getHTML();
        hasTypedSinceFocus.current = true;
        autosave.change(html);
        setHasUnsavedText(true);
        getOptions().onUpdate?.(html);
      },
    });
    autosaveRef.current = autosave;
    setEditor(created);
    setHasUnsavedText(false);
    return () => {
      autosave.close();
      created.destroy();
    };
  }, [createEditor, id]);

  // Stands after the effect above, so that the last text of a replaced note goes to that note's own `onSave`.
  useLayoutEffect(() => {
    if (autosaveRef.current) autosaveRef.current.onSave = options.onSave;
  });

  useEffect(() => {
    if (!editor || editor.isDestroyed) return;
    editor.setEditable(editable, false);
    editor.view.dom.setAttribute('aria-placeholder', placeholder);
    editor.view.dom.setAttribute('aria-label', label);
    editor.view.dom.setAttribute('aria-readonly', String(!editable));
  }, [editor, editable, placeholder, label]);

  useEffect(() => {
    if (!editor || editor.isDestroyed || autosaveRef.current?.isDirty) return;
    const isWriting = editor.isFocused && editor.isEditable && hasTypedSinceFocus.current;
    if (isWriting || editor.getHTML() === (content || '<p></p>')) return;
    editor
      .chain()
      .setMeta('addToHistory', false)
      .setContent(sanitizeHtml(content), { emitUpdate: false })
      .run();
  }, [editor, content]);

  const setContent = useCallback(
    (html: string) => {
      if (editor?.isEditable && editor.getHTML() !== html) editor.commands.setContent(html);
    },
    [editor],
  );
  const flush = useCallback(async () => autosaveRef.current?.flush() ?? true, []);

  return { ref, editor, lastUpdated, hasUnsavedText, setContent, flush };
}

let loadedCreateEditor: CreateEditor | undefined;

function useEditorLibrary(): CreateEditor | undefined {
  const [createEditor, setCreateEditor] = useState(() => loadedCreateEditor);
  const [failure, setFailure] = useState<ViewLoadError>();
  useEffect(() => {
    import('./createNoteEditor').then(
      ({ createNoteEditor }) => {
        loadedCreateEditor = createNoteEditor;
        setCreateEditor(() => createNoteEditor);
      },
      (error) => setFailure(new ViewLoadError(error)),
    );
  }, []);
  if (failure) throw failure;
  return createEditor;
}
