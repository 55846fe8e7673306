export type KeyCommand =
  { type: 'transfer'; number: string } | { type: 'abortTransfer' | 'switchLines' | 'startConference' };

const COMMANDS: Record<string, KeyCommand['type'] | undefined> = {
  '3': 'transfer',
  '4': 'switchLines',
  '5': 'startConference',
  '8': 'abortTransfer',
};

/** Finds the commands in the keys that are pressed during a call: `*` and a digit, `*3` with a number and `#`. */
export class KeyCodes {
  /** All keys so far. */
  pressed = '';
  #number?: string;

  press(keys: string): KeyCommand[] {
    return [...keys].flatMap((key) => this.#pressOne(key) ?? []);
  }

  #pressOne(key: string): KeyCommand | undefined {
    const isCode = this.pressed.endsWith('*');
    this.pressed += key;
    const command = isCode ? COMMANDS[key] : undefined;
    if (command === 'transfer') {
      this.#number = '';
    } else if (command) {
      this.#number = undefined;
      return { type: command };
    } else if (this.#number !== undefined && key === '#') {
      const number = this.#number;
      this.#number = undefined;
      return { type: 'transfer', number };
    } else if (this.#number !== undefined) {
      this.#number += key;
    }
    return undefined;
  }
}
