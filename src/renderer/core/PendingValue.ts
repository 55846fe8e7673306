import { withWriteLimit } from './withWriteLimit';

/** How long a sent value stands in for the listener's. A listener that skips it would otherwise never be heard. */
export const ECHO_LIMIT_MS = 15_000;

type Choice<Value> = { value: Value; write: () => Promise<unknown> };

/**
 * A value that lives on the server, as its user sees it: what they have chosen, then what was sent, and the listener's
 * once that has caught up. Values are compared by identity.
 */
export class PendingValue<Value> {
  #reported: Value;
  /** Not reported yet. The listener may be late with a value or skip one, but never changes their order. */
  #sent: readonly Value[] = [];
  #wanted: Choice<Value> | undefined;
  #echoTimer: ReturnType<typeof setTimeout> | undefined;
  readonly #onChange: () => void;

  constructor(reported: Value, onChange: () => void) {
    this.#reported = reported;
    this.#onChange = onChange;
  }

  get value(): Value {
    if (this.#wanted) return this.#wanted.value;
    return this.#sent.length > 0 ? this.#sent.at(-1)! : this.#reported;
  }

  /** Until the rest of the app knows the value too. */
  get isSaving(): boolean {
    return !!this.#wanted || this.#sent.length > 0;
  }

  /** The listener's word. */
  report(value: Value): void {
    if (Object.is(value, this.#reported)) return;
    this.#reported = value;
    this.#sent = this.#sent.slice(this.#sent.findIndex((sent) => Object.is(sent, value)) + 1);
    if (this.#sent.length === 0) clearTimeout(this.#echoTimer);
    this.#onChange();
  }

  /**
   * Requests go one at a time, and of the choices made meanwhile only the last is sent. Rejects if that fails; the
   * server's value is back then.
   */
  async choose(value: Value, write: () => Promise<unknown>): Promise<void> {
    const isSending = !!this.#wanted;
    this.#wanted = { value, write };
    this.#onChange();
    if (!isSending) await this.#send(this.#wanted);
  }

  async #send({ value, write }: Choice<Value>): Promise<void> {
    clearTimeout(this.#echoTimer);
    this.#sent = [...this.#sent, value];
    const failure = await withWriteLimit(write).then(
      () => undefined,
      (error: unknown) => ({ error }),
    );
    if (failure) this.#sent = this.#sent.slice(0, -1);
    if (this.#wanted && !Object.is(this.#wanted.value, value)) return this.#send(this.#wanted);

    this.#wanted = undefined;
    if (this.#sent.every((sent) => Object.is(sent, this.#reported))) this.#sent = [];
    else this.#echoTimer = setTimeout(() => this.#stopWaiting(), ECHO_LIMIT_MS);
    this.#onChange();
    // A request whose answer was lost may have got through all the same.
    if (failure && !Object.is(this.value, value)) throw failure.error;
  }

  #stopWaiting(): void {
    this.#sent = [];
    this.#onChange();
  }
}
