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
}
