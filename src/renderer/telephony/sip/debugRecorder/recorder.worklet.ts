declare class AudioWorkletProcessor {
  readonly port: MessagePort;
}
declare function registerProcessor(name: string, processor: new () => AudioWorkletProcessor): void;

/** A file of its own, since a strict Content-Security-Policy takes no script from a blob. */
registerProcessor(
  'wav-recorder-worklet',
  class extends AudioWorkletProcessor {
    process([input]: Float32Array[][]): boolean {
      const channel = input?.[0];
      if (channel?.length) this.port.postMessage(channel.slice());
      return true;
    }
  },
);

// Makes it a module, whose declarations are its own.
export {};
