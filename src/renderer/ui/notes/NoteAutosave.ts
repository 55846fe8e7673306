import { appLogger } from '@/renderer/core/logging';

const SAVE_DELAY_MS = 500;

export type SaveNote = (html: string) => unknown;

const openNotes = new Set<NoteAutosave>();

/**
 * Hands the pending text of every open editor to its `onSave`, before this function returns. The promise tells
 * whether all saves succeeded. Call it before pushing a note, or before asking whether something has changed.
 */
export async function flushNoteEditors(): Promise<boolean> {
  const results = await Promise.all([...openNotes].map((note) => note.flush()));
  return results.every(Boolean);
}

/** The debounced saving of one editor's text. Text that nobody touched is never saved. */
export class NoteAutosave {
  onSave: SaveNote | undefined;
  readonly #onSaved: () => void;
  #unsentHtml: string | undefined;
  #lastSave = Promise.resolve(true);
  #changeCount = 0;
  #savedChangeCount = 0;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(onSave: SaveNote | undefined, onSaved: () => void) {
    this.onSave = onSave;
    this.#onSaved = onSaved;
    openNotes.add(this);
    window.addEventListener('pagehide', this.flush);
  }

  get isDirty(): boolean {
    return this.#savedChangeCount < this.#changeCount;
  }

  change(html: string): void {
    this.#unsentHtml = html;
    this.#changeCount++;
    clearTimeout(this.#timer);
    this.#timer = setTimeout(this.flush, SAVE_DELAY_MS);
  }

  readonly flush = (): Promise<boolean> => {
    clearTimeout(this.#timer);
    const html = this.#unsentHtml;
    this.#unsentHtml = undefined;
    if (html !== undefined) this.#lastSave = this.#save(html, this.#changeCount);
    return this.#lastSave;
  };

  close(): void {
    openNotes.delete(this);
    window.removeEventListener('pagehide', this.flush);
    void this.flush();
  }

  async #save(html: string, changeCount: number): Promise<boolean> {
    try {
      await this.onSave?.(html);
    } catch (error) {
      appLogger.warn('Failed to save note', error);
      // The next flush tries again, unless newer text has taken this one's place.
      if (changeCount === this.#changeCount) this.#unsentHtml = html;
      return false;
    }
    this.#savedChangeCount = Math.max(this.#savedChangeCount, changeCount);
    if (!this.isDirty && openNotes.has(this)) this.#onSaved();
    return true;
  }
}
