/** One line of the table: what is measured, how it is now, and the aim where there is one. */
export type Row = [name: string, now: string, aim?: string];
export type Report = { rows: Row[]; notes?: string[] };

/** The measured values of each figure; what counts is the one in the middle. */
export class Samples {
  #values = new Map<string, number[]>();

  add(figures: Record<string, number>): void {
    for (const [name, value] of Object.entries(figures)) {
      this.#values.set(name, [...(this.#values.get(name) ?? []), value]);
    }
  }

  median(name: string): number {
    const values = (this.#values.get(name) ?? []).sort((a, b) => a - b);
    return values[values.length >> 1] ?? Number.NaN;
  }

  max(name: string): number {
    return Math.max(...(this.#values.get(name) ?? [Number.NaN]));
  }

  milliseconds(name: string): string {
    return `${this.median(name).toFixed(0)} ms`;
  }

  /** Milliseconds, and how many times the yardstick that is. */
  ratio(name: string, yardstick: string, unit: string): string {
    return `${this.milliseconds(name)}  ${(this.median(name) / this.median(yardstick)).toFixed(1)} ${unit}`;
  }

  /** The longest of all runs. The browser tells only of tasks above 50 ms. */
  longestTask(name: string): string {
    return this.max(name) === 0 ? 'none over 50 ms' : `${this.max(name).toFixed(0)} ms`;
  }
}
