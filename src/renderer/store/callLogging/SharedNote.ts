import { mergeNotes } from './mergeNotes';

/** So long after an edit a listener may still report what it replaced. Later, somebody has written the same again. */
const LATE_REPORT_MS = 10_000;

/** What this page knows of a call's note, into which the user's other windows and computers write too. */
export class SharedNote {
  #stored: string | undefined;
  /** Without an answer yet, so the platform may hold this one. */
  #sent: string | undefined;
  /** When each older one was replaced. */
  readonly #replacedAt = new Map<string, number>();
  /** The latest one from elsewhere. What it says beyond `#seenText` belongs into the next one from here too. */
  #fromElsewhere = '';
  /** Every paragraph that whoever types here has had before them. */
  #seenText = '';

  get stored(): string | undefined {
    return this.#stored;
  }

  /** What the platform may hold by this page's knowledge; any other note is somebody else's. */
  get known(): string[] {
    return [this.#stored, this.#sent].filter((note) => note !== undefined);
  }

  /** The note as it was so long ago. */
  getEarlier(agoMs: number): string {
    const since = Date.now() - agoMs;
    const replaced = [...this.#replacedAt].find(([, replacedAt]) => replacedAt > since);
    return replaced?.[0] ?? this.#stored ?? '';
  }

  /** The text that was typed here, with what has been added elsewhere. */
  complete(text: string): string {
    return mergeNotes(text, this.#fromElsewhere, this.#seenText);
  }

  /** Whoever types here has this text before them, so what it says is theirs to change. */
  markSeen(text: string): void {
    this.#seenText = mergeNotes(this.#seenText, text, '');
  }

  markSent(note: string): void {
    this.#sent = note;
  }

  /** The platform has this note now. */
  confirm(note: string): void {
    const now = Date.now();
    // Each pause in the typing leaves the whole note as it was then.
    for (const [replaced, replacedAt] of this.#replacedAt)
      if (now >= replacedAt + LATE_REPORT_MS) this.#replacedAt.delete(replaced);
    for (const known of this.known) this.#replacedAt.set(known, now);
    this.#replacedAt.delete(note);
    this.#stored = note;
    this.#sent = undefined;
  }

  /** The same for one that wasn't typed into the call's own log. */
  confirmFromElsewhere(note: string): void {
    this.#fromElsewhere = note;
    this.confirm(note);
  }

  /** For what a listener says, which may be older than the latest edit. Returns whether it is somebody else's news. */
  report(note: string): boolean {
    const isLate = Date.now() < (this.#replacedAt.get(note) ?? 0) + LATE_REPORT_MS;
    if (note === this.#stored || isLate) return false;
    const isOwn = note === this.#sent;
    if (isOwn) this.confirm(note);
    else this.confirmFromElsewhere(note);
    return !isOwn;
  }
}
