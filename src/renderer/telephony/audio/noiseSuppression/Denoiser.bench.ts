import { readFileSync } from 'node:fs';
import { bench } from 'vitest';
import { Denoiser } from './Denoiser';
import { hiss, speak } from './testSounds';

const module = new WebAssembly.Module(readFileSync('node_modules/@jitsi/rnnoise-wasm/dist/rnnoise.wasm'));
const denoiser = new Denoiser(module);
const noise = hiss(1);
const noisy = speak(1).map((sample, index) => sample + noise[index]!);
const output = new Float32Array(128);

// The mean is the processor time per second of audio: npx vitest bench --project unit
bench('one second of noisy speech', () => {
  for (let start = 0; start < noisy.length; start += 128) {
    denoiser.process(noisy.subarray(start, start + 128), output);
  }
});
