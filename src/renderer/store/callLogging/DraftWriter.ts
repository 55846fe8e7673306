import pLimit from 'p-limit';
import type { CallLogDraftFields } from '@/renderer/core/crm/callLogDraft';
import { integrationPlatformService } from '@/renderer/core/crm/integrationPlatformService';
import { callLogLogger } from '@/renderer/core/logging';
import { within } from '@/renderer/core/waiting';
import { readCallInfo, readCallLogEntities, readStoredNote } from '../documents/callLogs';
import { subscribeToCallLogDocument } from '../listeners/subscribeToCallLog';
import type { CallLogIdentifier } from '../slices/callLoggingSlice';
import { mergeNotes } from './mergeNotes';

/** So long somebody waits for an edit. */
const EDIT_LIMIT_MS = 20_000;
/** Whoever has saved at the same moment is through by then. */
const CHECK_DELAY_MS = 3000;

type DraftPush = Omit<CallLogDraftFields, 'note'>;
type DraftChanges = Pick<CallLogDraftFields, 'note' | 'callOutcome' | 'integrationEntities'>;

/** Makes the new note out of the stored one, which is left out when it can't be read. */
export type NoteChange = (stored?: string) => string;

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
 * platform refuses stays unsent and goes out with the next edit.
 *
 * Others write into the same note, which the platform takes only whole. So the writer reads it before each edit, adds what
 * others have written, and looks once afterwards whether an edit has replaced somebody's text, theirs or its own.
 */
class DraftWriter {
  readonly #identifier: CallLogIdentifier;
  #unsent: DraftChanges = {};
  /** As whoever writes in the call's own log has it before them. */
  #typedNote: string | undefined;
  /** Every paragraph that they have had before them. Any other in the stored note is somebody else's, and stays. */
  #seenText = '';
  /** As it was last read or written here. */
  #storedNote: string | undefined;
  /** The latest one in which somebody else has written, as long as it isn't known whether that lasts. */
  #heardNote: string | undefined;
  #stopListening: (() => void) | undefined;
  readonly #queue = pLimit(1);
  #saveTimer: ReturnType<typeof setTimeout> | undefined;
  #checkTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(identifier: CallLogIdentifier) {
    this.#identifier = identifier;
  }

  /** What the platform may not have. */
  get unconfirmed(): DraftChanges {
    const { note, ...choices } = this.#unsent;
    return note ? { ...choices, note: mergeNotes(note, this.#storedNote ?? '', this.#seenText) } : choices;
  }

  /** Whatever else the stored note says has been written since. */
  get knownText(): string | undefined {
    return this.#storedNote === undefined ? undefined : this.#storedNote + this.#seenText;
  }

  /** The user goes on from the stored note. */
  continueFrom(note: string): void {
    this.#storedNote = note;
    this.#seenText = note;
  }

  /** Keeps the change for the next edit. */
  keep(changes: DraftChanges): void {
    this.#unsent = { ...this.#unsent, ...changes };
  }

  /** Debounced: each call starts the delay anew. */
  saveAfter(delayMs: number, onSaved: () => void): void {
    clearTimeout(this.#saveTimer);
    this.#saveTimer = setTimeout(() => {
      const warn = (error: unknown) => this.#warn('Could not save the call log draft', error);
      this.#queue(this.#saveChanges).then(onSaved, warn);
    }, delayMs);
  }

  /** The changes stay for the next save. */
  cancelSave(): void {
    clearTimeout(this.#saveTimer);
  }

  /** Resolves once the platform has every change made so far. */
  save(): Promise<void> {
    clearTimeout(this.#saveTimer);
    return this.#inTurn(this.#saveChanges);
  }

  readonly #saveChanges = async (): Promise<void> => {
    if (Object.keys(this.#unsent).length === 0) return;
    const callInfo = this.#unsent.note ? await readCallInfo(this.#identifier) : undefined;
    await this.#sendChanges({ callInfo });
  };

  /**
   * Sends these fields, with every change made so far or with a change of the stored note. If they are refused, they stay
   * with the caller.
   */
  send(fields: DraftPush, changeNote?: NoteChange): Promise<void> {
    if (changeNote) return this.#inTurn(() => this.#sendNote(fields, changeNote));
    clearTimeout(this.#saveTimer);
    return this.#inTurn(() => this.#sendChanges(fields));
  }

  /** Nobody wants the changes any more. */
  discardChanges(): void {
    clearTimeout(this.#saveTimer);
    this.#unsent = {};
    this.#typedNote = undefined;
    this.#seenText = '';
  }

  /**
   * The next edit waits until the platform has answered this one, also when nobody waits for it any more: given up and
   * overtaken, an older text could still arrive last.
   */
  async #inTurn(edit: () => Promise<unknown>): Promise<void> {
    let isAwaited = true;
    const turn = this.#queue(async () => {
      if (isAwaited) await edit();
    });
    await within(EDIT_LIMIT_MS, turn).finally(() => {
      isAwaited = false;
    });
  }

  async #sendChanges(fields: DraftPush): Promise<void> {
    const changes = this.#unsent;
    // Sent each time, should somebody have put an older text in its place.
    const { note: text = this.#typedNote, ...choices } = changes;
    this.#typedNote = text;
    if (text) {
      const seenText = mergeNotes(text, this.#seenText, '');
      this.#seenText = seenText;
      await this.#sendNote({ ...choices, ...fields }, (stored = '') => mergeNotes(text, stored, seenText));
    } else {
      await integrationPlatformService.editCallLogDraft(this.#identifier, { ...choices, ...fields });
    }
    const isNewer = ([name, value]: [string, unknown]) => value !== changes[name as keyof DraftChanges];
    this.#unsent = Object.fromEntries(Object.entries(this.#unsent).filter(isNewer));
  }

  /** Makes the change in what is stored by now, and a little later once more in case it didn't last. */
  async #sendNote(fields: DraftPush, change: NoteChange): Promise<void> {
    clearTimeout(this.#checkTimer);
    this.#stopListening ??= subscribeToCallLogDocument(
      this.#identifier,
      ({ note: { content } }) => {
        if (this.#newsIn(content)) this.#heardNote = content;
      },
      () => {},
    );
    const note = change(await this.#readNote());
    await integrationPlatformService.editCallLogDraft(this.#identifier, { ...fields, note });
    this.#storedNote = note;
    this.#checkTimer = setTimeout(() => {
      // Unless a newer one goes out before it is its turn.
      const check = async () => note === this.#storedNote && (await this.#completeNote(fields, change));
      this.#inTurn(check).catch((error) => this.#warn('Could not put a text back into the note', error));
    }, CHECK_DELAY_MS);
  }

  /** Two who save at the same moment don't know of each other's text, and the later one takes the place of the other. */
  async #completeNote(fields: DraftPush, change: NoteChange): Promise<void> {
    const note = change(await this.#readNote());
    this.#stopListening?.();
    this.#stopListening = undefined;
    const stored = this.#storedNote;
    if (!stored || mergeNotes(stored, note, '') === stored) return;
    // As for every push, with all records that the call is logged to by now.
    const records = fields.readyToSend && {
      integrationEntities: await readCallLogEntities(this.#identifier),
    };
    await integrationPlatformService.editCallLogDraft(this.#identifier, { ...fields, ...records, note });
  }

  /** The stored note, with what an edit from here has just replaced of somebody else's. */
  async #readNote(): Promise<string | undefined> {
    const stored = (await readStoredNote(this.#identifier)) ?? this.#storedNote;
    const replaced = this.#newsIn(stored) ? '' : this.#newsIn(this.#heardNote);
    this.#heardNote = undefined;
    this.#storedNote = stored;
    return replaced ? (stored ?? '') + replaced : stored;
  }

  /** What somebody else has written. */
  #newsIn(note = ''): string {
    return mergeNotes('', note, this.knownText ?? '');
  }

  #warn(text: string, error: unknown): void {
    callLogLogger.withContext({ sessionId: this.#identifier.sessionId }).warn(text, error);
  }
}
