import { appLogger } from '@/renderer/core/logging';

const SAVE_DELAY_MS = 500;

export type SaveNote = (html: string) => unknown;

/** The debounced saving of one editor's text. Text that nobody touched is never saved. */
export class NoteAutosave {
  onSave: SaveNote | undefined;
  readonly #onSaved: () => void;
  #unsentHtml: string | undefined;
  #lastSave = Promise.resolve(true);
  #isClosed = false;
  #changeCount = 0;
  #savedChangeCount = 0;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(onSave: SaveNote | undefined, onSaved: () => void) {
    this.onSave = onSave;
    this.#onSaved = onSaved;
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

  /** Hands pending text to `onSave` before it returns. The promise tells whether the last save succeeded. */
  readonly flush = (): Promise<boolean> => {
    clearTimeout(this.#timer);
    const html = this.#unsentHtml;
    this.#unsentHtml = undefined;
    if (html !== undefined) this.#lastSave = this.#save(html, this.#changeCount);
    return this.#lastSave;
  };

  close(): void {
    this.#isClosed = true;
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
    if (!this.isDirty && !this.#isClosed) this.#onSaved();
    return true;
  }
}
