/*
 * Registers the processor 'denoise', which passes the first channel of its first input through a
 * denoiser of its own, built from the module in the options.
 */
import { Denoiser } from './Denoiser';

declare class AudioWorkletProcessor {}
declare function registerProcessor(
  name: string,
  processor: new (options: { processorOptions: { module: WebAssembly.Module } }) => AudioWorkletProcessor,
): void;

registerProcessor(
  'denoise',
  class extends AudioWorkletProcessor {
    readonly #denoiser: Denoiser;

    constructor({ processorOptions }: { processorOptions: { module: WebAssembly.Module } }) {
      super();
      this.#denoiser = new Denoiser(processorOptions.module);
    }

    process([input]: Float32Array[][], [output]: Float32Array[][]): boolean {
      const target = output?.[0];
      if (target) this.#denoiser.process(input?.[0], target);
      // Keeps the processor alive while no source is connected; the denoiser then gets undefined
      // and takes it as silence.
      return true;
    }
  },
);
