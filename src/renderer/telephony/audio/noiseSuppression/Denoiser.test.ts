/*
 * Runs the denoiser with the real rnnoise module on made-up speech, in blocks of 128 samples, and
 * judges the result by the level of the syllables and of the pauses. The first test compares it
 * with the noisy input, the second only asks whether a voice still comes out after a disturbance.
 */
import { readFileSync } from 'node:fs';
import { expect, test, vi } from 'vitest';
import { Denoiser } from './Denoiser';
import { hiss, measureSpeech, speak } from './testSounds';

const module = new WebAssembly.Module(readFileSync('node_modules/@jitsi/rnnoise-wasm/dist/rnnoise.wasm'));
const BLOCK = 128;
const DELAY = 480;

function denoise(denoiser: Denoiser, samples: Float32Array): Float32Array {
  const cleaned = new Float32Array(samples.length);
  for (let start = 0; start < samples.length; start += BLOCK) {
    denoiser.process(samples.subarray(start, start + BLOCK), cleaned.subarray(start, start + BLOCK));
  }
  return cleaned;
}

test('a noisy voice keeps its level and loses the noise in its pauses', () => {
  const voice = speak(6);
  const noise = hiss(6);
  const noisy = voice.map((sample, index) => sample + noise[index]!);
  const cleaned = denoise(new Denoiser(module), noisy);
  // Two seconds are exactly 5 syllables of 0.4 s, so what is left still starts on a syllable, as
  // measureSpeech expects.
  const settled = 2 * 48_000;
  const before = measureSpeech(noisy.subarray(settled));
  // The output comes 480 samples late; skipping them as well lines its syllables up with those of
  // the input.
  const after = measureSpeech(cleaned.subarray(settled + DELAY));
  expect(after.voice / before.voice).toBeGreaterThan(0.9);
  expect(after.pauses / before.pauses).toBeLessThan(0.15);
});

test('it goes on when its memory grows and when the microphone is away for a moment', () => {
  // Taken before the spy replaces it, or the mock would call itself without end.
  const { Instance } = WebAssembly;
  let memory: WebAssembly.Memory | undefined;
  vi.spyOn(WebAssembly, 'Instance').mockImplementation(function createInstance(...options) {
    const instance = new Instance(...options);
    memory = instance.exports.c as WebAssembly.Memory;
    return instance;
  });
  const denoiser = new Denoiser(module);
  denoise(denoiser, speak(1));
  memory!.grow(1);
  denoiser.process(undefined, new Float32Array(BLOCK));
  expect(measureSpeech(denoise(denoiser, speak(2))).voice).toBeGreaterThan(0.05);
});
