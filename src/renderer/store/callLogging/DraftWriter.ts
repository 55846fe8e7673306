import pLimit from 'p-limit';
import { type CallLogDraftFields, editCallLogDraft } from '@/renderer/core/crm/callLogDraft';
import { callLogLogger } from '@/renderer/core/logging';
import { readCallInfo, readCallLogEntities } from '../documents/callLogs';
import { subscribeToCallLogDocument } from '../listeners/subscribeToCallLog';
import type { CallLogIdentifier } from '../slices/callLoggingSlice';
import { repeatChange } from './mergeNotes';
import { SharedNote } from './SharedNote';

/** Somebody who saves later than this has had the text from here before them. */
const SIMULTANEOUS_MS = 3000;

type DraftPush = Omit<CallLogDraftFields, 'note'>;
type DraftChanges = Pick<CallLogDraftFields, 'note' | 'callOutcome' | 'integrationEntities'>;

/** Makes the new note out of the stored one, which may be newer than what the listener has reported. */
export type NoteChange = { reported: string; change: (stored: string) => string };

export type { DraftWriter };

const writers = new Map<string, DraftWriter>();

/** The one writer of a call's draft: for the running call and its review, the inbox, and what an earlier page left. */
export function draftOf(identifier: CallLogIdentifier): DraftWriter {
  const writer = writers.get(identifier.sessionId) ?? new DraftWriter(identifier);
  writers.set(identifier.sessionId, writer);
  return writer;
}

/**
 * Sends one call's edits one after the other, so that an older text never overtakes a newer one or the push. What the
 * platform refuses stays unsent and goes out before the next edit.
 */
class DraftWriter {
  readonly #identifier: CallLogIdentifier;
  #unsent: DraftChanges = {};
  #underWay: DraftChanges = {};
  readonly #note = new SharedNote();
  /** As it was last sent, without what has been added elsewhere. */
  #typedNote: string | undefined;
  readonly #inTurn = pLimit(1);
  #timer: ReturnType<typeof setTimeout> | undefined;
  #stopGuarding = () => {};

  constructor(identifier: CallLogIdentifier) {
    this.#identifier = identifier;
  }

  /** What the platform may not have. */
  get unconfirmed(): DraftChanges {
    const { note, ...choices } = this.#changes;
    return note ? { ...choices, note: this.#note.complete(note) } : choices;
  }

  /** What the platform may hold by this page's knowledge; any other note is somebody else's. */
  get knownNotes(): string[] {
    return this.#note.known;
  }

  /** Hears what is written into the note elsewhere, until the returned function is called. */
  followNote(onChange = () => {}): () => void {
    return subscribeToCallLogDocument(
      this.#identifier,
      ({ note: { content } }) => {
        const isNews = this.#note.report(content);
        // Somebody who had an older text before them has put it in the place of the one from here.
        if (isNews && this.#typedNote && this.#note.complete(this.#typedNote) !== content)
          this.#unsent = { note: this.#typedNote, ...this.#unsent };
        onChange();
      },
      () => {},
    );
  }

  /** The user goes on from the stored note. */
  continueFrom(note: string): void {
    this.#note.confirm(note);
    this.#note.markSeen(note);
  }

  /** Keeps the change for the next edit. */
  change(changes: DraftChanges): void {
    this.#unsent = { ...this.#unsent, ...changes };
  }

  /** Debounced: each call starts the delay anew. */
  saveAfter(delayMs: number): void {
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => {
      this.save().catch((error) => this.#warn('Could not save the call log draft', error));
    }, delayMs);
  }

  /** The changes stay for the next save. */
  cancelSave(): void {
    clearTimeout(this.#timer);
  }

  /** Resolves once the platform has every change made so far. */
  save(): Promise<void> {
    clearTimeout(this.#timer);
    return this.#inTurn(() => this.#sendUnsent());
  }

  /** Sends every change made so far, then these fields. If those are refused, they stay with the caller. */
  edit(fields: DraftPush, noteChange?: NoteChange): Promise<void> {
    clearTimeout(this.#timer);
    if (noteChange) this.#note.report(noteChange.reported);
    return this.#inTurn(async () => {
      await this.#sendUnsent();
      if (noteChange) return this.#changeNote(fields, noteChange);
      await this.#send(fields);
      if (!this.#typedNote || !fields.readyToSend) return;
      this.#guardChange(this.#note.getEarlier(SIMULTANEOUS_MS), this.#note.complete(this.#typedNote), fields);
    });
  }

  /** Nobody wants the changes any more. */
  discardChanges(): void {
    clearTimeout(this.#timer);
    this.#unsent = {};
    this.#typedNote = undefined;
  }

  get #changes(): DraftChanges {
    return { ...this.#underWay, ...this.#unsent };
  }

  async #sendUnsent(): Promise<void> {
    if (Object.keys(this.#unsent).length === 0) return;
    const callInfo = this.#unsent.note ? await readCallInfo(this.#identifier) : undefined;
    this.#underWay = this.#unsent;
    this.#unsent = {};
    const typed = this.#underWay.note;
    if (typed) this.#note.markSeen(typed);
    this.#typedNote = typed ?? this.#typedNote;
    const note = typed && this.#note.complete(typed);
    try {
      await this.#send({ ...this.#underWay, note, callInfo });
      if (note) this.#note.confirm(note);
    } catch (error) {
      this.#unsent = this.#changes;
      throw error;
    } finally {
      this.#underWay = {};
    }
    if (!typed || this.#note.complete(typed) === note) return;
    // Something has been added elsewhere meanwhile, and this edit has taken its place.
    this.#unsent = { note: typed, ...this.#unsent };
    await this.#sendUnsent();
  }

  async #changeNote(fields: DraftPush, { reported, change }: NoteChange): Promise<void> {
    this.#stopGuarding();
    const base = this.#note.stored ?? reported;
    const note = change(base);
    const stopFollowing = this.followNote();
    try {
      await this.#send({ ...fields, note });
    } finally {
      stopFollowing();
    }
    // Somebody else's that has come in meanwhile stays the known one, and gets this change too.
    const hasRival = ![base, note].includes(this.#note.stored ?? base);
    if (note && !hasRival) this.#note.confirmFromElsewhere(note);
    this.#guardChange(base, note, fields);
  }

  /**
   * Two who save at the same moment don't know of each other's text, and the later one takes the place of the other.
   * So each of them who soon hears of a note without their own change makes it there too.
   */
  #guardChange(base: string, note: string, { callInfo, readyToSend }: DraftPush): void {
    const change = (stored: string) => repeatChange(stored, base, note);
    const restore = async () => {
      const reported = this.#note.stored ?? note;
      if (change(reported) === reported) return;
      this.#stopGuarding();
      // As for every push, with all records that the call is logged to by now.
      const records = readyToSend && { integrationEntities: await readCallLogEntities(this.#identifier) };
      await this.edit({ callInfo, readyToSend, ...records }, { reported, change });
    };
    const tryToRestore = () =>
      void restore().catch((error) => this.#warn('Could not put a text back into the note', error));
    const stop = this.followNote(tryToRestore);
    this.#stopGuarding = stop;
    setTimeout(stop, SIMULTANEOUS_MS);
    tryToRestore();
  }

  #warn(text: string, error: unknown): void {
    callLogLogger.withContext({ sessionId: this.#identifier.sessionId }).warn(text, error);
  }

  async #send(fields: CallLogDraftFields): Promise<void> {
    if (fields.note) this.#note.markSent(fields.note);
    await editCallLogDraft(this.#identifier, fields);
  }
}
