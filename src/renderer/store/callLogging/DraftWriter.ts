import pLimit from 'p-limit';
import { type CallLogDraftFields, editCallLogDraft } from '@/renderer/core/crm/callLogDraft';
import { callLogLogger } from '@/renderer/core/logging';
import { readCallInfo } from '../documents/callLogs';
import type { CallLogIdentifier } from '../slices/callLoggingSlice';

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
  #storedNote: string | undefined;
  /** Without an answer yet, so the platform may hold this one. */
  #sentNote: string | undefined;
  /** Older ones, which the listener may still report. */
  readonly #replacedNotes = new Set<string>();
  readonly #inTurn = pLimit(1);
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(identifier: CallLogIdentifier) {
    this.#identifier = identifier;
  }

  /** What the platform may not have. */
  get unconfirmed(): DraftChanges {
    return { ...this.#underWay, ...this.#unsent };
  }

  /** What the platform may hold by this page's knowledge; any other note is somebody else's. */
  get knownNotes(): string[] {
    return [this.#storedNote, this.#sentNote].filter((note) => note !== undefined);
  }

  /** The platform has this note now. */
  confirmNote(note: string): void {
    for (const known of this.knownNotes) this.#replacedNotes.add(known);
    this.#replacedNotes.delete(note);
    this.#storedNote = note;
    this.#sentNote = undefined;
  }

  /** Keeps the change for the next edit. */
  change(changes: DraftChanges): void {
    this.#unsent = { ...this.#unsent, ...changes };
  }

  /** Debounced: each call starts the delay anew. */
  saveAfter(delayMs: number): void {
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => {
      this.save().catch((error) =>
        callLogLogger
          .withContext({ sessionId: this.#identifier.sessionId })
          .warn('Could not save the call log draft', error),
      );
    }, delayMs);
  }

  /** Resolves once the platform has every change made so far. */
  save(): Promise<void> {
    clearTimeout(this.#timer);
    return this.#inTurn(() => this.#sendUnsent());
  }

  /** Sends every change made so far, then these fields. If those are refused, they stay with the caller. */
  edit(fields: Omit<CallLogDraftFields, 'note'>, noteChange?: NoteChange): Promise<void> {
    clearTimeout(this.#timer);
    return this.#inTurn(async () => {
      await this.#sendUnsent();
      await this.#send({ ...fields, note: noteChange && this.#changeNote(noteChange) });
    });
  }

  /** Nobody wants the changes any more. */
  discardChanges(): void {
    clearTimeout(this.#timer);
    this.#unsent = {};
  }

  #changeNote({ reported, change }: NoteChange): string {
    if (!this.#replacedNotes.has(reported)) this.confirmNote(reported);
    return change(this.#storedNote ?? reported);
  }

  async #sendUnsent(): Promise<void> {
    if (Object.keys(this.#unsent).length === 0) return;
    const callInfo = this.#unsent.note ? await readCallInfo(this.#identifier) : undefined;
    this.#underWay = this.#unsent;
    this.#unsent = {};
    try {
      await this.#send({ ...this.#underWay, callInfo });
    } catch (error) {
      this.#unsent = this.unconfirmed;
      throw error;
    } finally {
      this.#underWay = {};
    }
  }

  async #send(fields: CallLogDraftFields): Promise<void> {
    const { note } = fields;
    if (note) this.#sentNote = note;
    await editCallLogDraft(this.#identifier, fields);
    if (note) this.confirmNote(note);
  }
}
