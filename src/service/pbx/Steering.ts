import { setTimeout as sleep } from 'node:timers/promises';
/** What goes wrong, or otherwise than usual, the next time a step is taken. */
export interface Disturbance {
  delayMs?: number;
  /** Waits for this, however long it takes. */
  until?: Promise<void>;
  /** Refuses a SIP request with this status. */
  status?: number;
  /** Takes the step but never answers, or never sends the event. */
  isDropped?: boolean;
  /** How often an event is sent. */
  times?: number;
}

/** Lets a test decide how single steps of the far side go. Without it everything goes well. */
export class Steering {
  #planned = new Map<string, Disturbance[]>();

  /** `step` is a SIP method, the name of an event, or `dial` and `startTransfer` for late answers. */
  next(step: string, ...disturbances: Disturbance[]): void {
    this.#planned.set(step, [...(this.#planned.get(step) ?? []), ...disturbances]);
  }

  /** The disturbance for this time, after its delay. */
  async take(step: string): Promise<Disturbance> {
    const disturbance = this.#planned.get(step)?.shift() ?? {};
    if (disturbance.delayMs) await sleep(disturbance.delayMs);
    if (disturbance.until) await disturbance.until;
    return disturbance;
  }
}
