import { type CallLogDraftFields, editCallLogDraft } from '@/renderer/core/crm/callLogDraft';
import { callLogLogger } from '@/renderer/core/logging';
import { readCallInfo } from '../documents/callLogs';
import type { CallLogIdentifier } from '../slices/callLoggingSlice';

type DraftChanges = Pick<CallLogDraftFields, 'note' | 'callOutcome' | 'integrationEntities'>;

/**
 * Sends one call's draft edits one after the other, so that an older text never overtakes a newer one or the push.
 * What the platform refuses stays unsent and goes out with the next edit.
 */
export class DraftWriter {
  readonly #identifier: CallLogIdentifier;
  #unsent: DraftChanges = {};
  #underWay: DraftChanges = {};
  #queue: Promise<unknown> = Promise.resolve();
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(identifier: CallLogIdentifier) {
    this.#identifier = identifier;
  }

  /** What the platform may not have. */
  get unconfirmed(): DraftChanges {
    return { ...this.#underWay, ...this.#unsent };
  }

  /** Keeps the change for the next save or push. */
  change(changes: DraftChanges): void {
    this.#unsent = { ...this.#unsent, ...changes };
  }

  /** Debounced: each call starts the delay anew. */
  saveAfter(delayMs: number): void {
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => {
      this.flush().catch((error) =>
        callLogLogger
          .withContext({ sessionId: this.#identifier.sessionId })
          .warn('Could not save the call log draft', error),
      );
    }, delayMs);
  }

  /** Resolves once the platform has every change made so far. */
  flush(): Promise<void> {
    clearTimeout(this.#timer);
    return this.#enqueue(() => this.#sendUnsent());
  }

  /** Marks the draft ready to send, but never before the platform has every change. */
  push(fields: CallLogDraftFields): Promise<void> {
    clearTimeout(this.#timer);
    return this.#enqueue(async () => {
      await this.#sendUnsent();
      await editCallLogDraft(this.#identifier, { ...fields, readyToSend: true });
    });
  }

  #enqueue(send: () => Promise<void>): Promise<void> {
    const sent = this.#queue.then(send);
    this.#queue = sent.catch(() => {});
    return sent;
  }

  async #sendUnsent(): Promise<void> {
    if (Object.keys(this.#unsent).length === 0) return;
    const callInfo = this.#unsent.note ? await readCallInfo(this.#identifier) : undefined;
    this.#underWay = this.#unsent;
    this.#unsent = {};
    try {
      await editCallLogDraft(this.#identifier, { ...this.#underWay, callInfo });
    } catch (error) {
      this.#unsent = this.unconfirmed;
      throw error;
    } finally {
      this.#underWay = {};
    }
  }
}
