/** The part of the package that the host uses; it has no types of its own. */
declare module 'x11' {
  /** Returning true marks an error as handled. */
  type Reply<Value> = (error: Error | undefined, value: Value) => unknown;

  export interface Client extends NodeJS.EventEmitter {
    InternAtom(onlyIfExists: boolean, name: string, reply: Reply<number>): void;
    GetProperty(...args: [...numbers: number[], reply: Reply<{ data: Buffer }>]): void;
    ChangeProperty(mode: number, window: number, name: number, type: number, bits: 32, data: number[]): void;
    MapWindow(window: number): void;
    UnmapWindow(window: number): void;
    GrabKey(window: number, own: 0, modifiers: number, key: number, pointerMode: 1, keyboardMode: 1): void;
    UngrabKey(window: number, key: number, modifiers: number): void;
    terminate(): void;
  }

  export function createClient(reply: Reply<{ client: Client; screen: [{ root: number }] }>): Client;
}
