/*
 * Builds an audio graph that leads the microphone through the denoise worklet into a stream of its
 * own. The WebAssembly module is compiled here and reaches the audio thread through the processor
 * options. A swap replaces only the source node, while the worklet node and the destination stay.
 */
import rnnoiseUrl from '@jitsi/rnnoise-wasm/dist/rnnoise.wasm?url';
import { HttpError } from '@/renderer/core/http';
import workletUrl from './denoise.worklet?worker&url';

export interface NoiseSuppression {
  /** The microphone without its noise; stays the same when the microphone changes. */
  stream: MediaStream;
  /** Closing it ends the suppression. */
  context: AudioContext;
  denoiseWorkletNode: AudioWorkletNode;
  source: MediaStreamAudioSourceNode;
}

export async function createNoiseSuppression(microphoneStream: MediaStream): Promise<NoiseSuppression> {
  const module = await WebAssembly.compile(await fetchBinary(rnnoiseUrl));
  // A frame of 480 samples is 10 ms, as the model expects, only at this rate.
  const context = new AudioContext({ sampleRate: 48_000 });
  try {
    // The name 'denoise' is registered by this module, so a node created before it has loaded
    // would throw.
    await context.audioWorklet.addModule(workletUrl);
    const denoiseWorkletNode = new AudioWorkletNode(context, 'denoise', {
      numberOfInputs: 1,
      numberOfOutputs: 1,
      outputChannelCount: [1],
      processorOptions: { module },
    });
    const source = context.createMediaStreamSource(microphoneStream);
    const destination = context.createMediaStreamDestination();
    source.connect(denoiseWorkletNode).connect(destination);
    return { stream: destination.stream, context, denoiseWorkletNode, source };
  } catch (error) {
    // The caller never gets this context after a failure and couldn't close it.
    await context.close();
    throw error;
  }
}

/** Gives the new source, which the caller keeps as the pipeline's source. */
export function swapNoiseSuppressionSource(
  { context, denoiseWorkletNode, source }: NoiseSuppression,
  microphoneStream: MediaStream,
): MediaStreamAudioSourceNode {
  const nextSource = context.createMediaStreamSource(microphoneStream);
  // The new source is connected before the old one goes, so the worklet has an input throughout.
  // For that moment the node mixes both.
  nextSource.connect(denoiseWorkletNode);
  source.disconnect(denoiseWorkletNode);
  return nextSource;
}

async function fetchBinary(url: string): Promise<ArrayBuffer> {
  const response = await fetch(url);
  if (!response.ok) throw new HttpError(response.status, await response.text());
  return response.arrayBuffer();
}
