/*
 * Collects the audio of one stream as mono sample chunks in memory and turns them into a WAV file
 * on stop. Construction already begins to build the audio graph; start waits for it and plugs the
 * stream in, while stop takes the graph down, encodes the chunks and hands the file over for
 * saving.
 */
import { callLogger } from '@/renderer/core/logging';
import { saveFile } from '@/renderer/core/platform/saveFile';
import { encodeWav } from './encodeWav';
import workletUrl from './recorder.worklet?worker&url';

/** Records what the far side sends and offers it as a file when the call is over. */
export class WavRecorder {
  readonly #fileName: string;
  readonly #chunks: Float32Array[] = [];
  #context: AudioContext | undefined;
  #source: MediaStreamAudioSourceNode | undefined;
  #node: AudioWorkletNode | undefined;
  readonly #initialization: Promise<AudioWorkletNode>;

  constructor(fileName: string) {
    this.#fileName = fileName;
    this.#initialization = this.#initialize();
    // Logs the failure and keeps it from surfacing as an unhandled rejection when nobody calls
    // start. The original promise stays rejected, so start still throws the same error.
    this.#initialization.catch((error: unknown) =>
      callLogger.error('Could not initialize WAV recorder', error),
    );
  }

  async start(stream: MediaStream): Promise<void> {
    if (stream.getAudioTracks().length === 0) throw new Error('Stream has no audio track.');
    const node = await this.#initialization;
    // stop clears the context, so a start that was still waiting for the setup ends here instead
    // of connecting a stream to a closed graph.
    if (!this.#context) throw new Error('WAV recorder is not initialized.');
    this.#source = this.#context.createMediaStreamSource(stream);
    this.#source.connect(node);
  }

  async stop(): Promise<void> {
    // Lets a setup under way settle first, so that the context it created is closed even when
    // loading the worklet failed.
    await this.#initialization.catch(() => {});
    const context = this.#context;
    // Cleared before the next await, so a second stop returns early and saves no second file.
    this.#context = undefined;
    if (!context) return;
    if (this.#node) this.#node.port.onmessage = null;
    this.#source?.disconnect();
    this.#node?.disconnect();
    if (this.#chunks.length > 0) {
      const sound = encodeWav(join(this.#chunks), context.sampleRate);
      saveFile(new Blob([sound], { type: 'audio/wav' }), this.#fileName);
    }
    this.#chunks.length = 0;
    await context
      .close()
      .catch((error: unknown) => callLogger.warn('Could not close WAV recorder AudioContext', error));
  }

  async #initialize(): Promise<AudioWorkletNode> {
    if (!globalThis.AudioContext) throw new Error('AudioContext is unavailable.');
    const context = new AudioContext();
    // Stored before the first await, because stop needs it to close the context if addModule
    // rejects.
    this.#context = context;
    await context.audioWorklet.addModule(workletUrl);
    const node = new AudioWorkletNode(context, 'wav-recorder-worklet', {
      numberOfInputs: 1,
      numberOfOutputs: 1,
      outputChannelCount: [1],
      channelCount: 1,
      channelCountMode: 'explicit',
    });
    node.port.onmessage = ({ data }: MessageEvent<Float32Array>) => this.#chunks.push(data);
    // The graph only runs towards an output; this one can't be heard.
    node.connect(new GainNode(context, { gain: 0 })).connect(context.destination);
    this.#node = node;
    return node;
  }
}

function join(chunks: readonly Float32Array[]): Float32Array {
  const samples = new Float32Array(chunks.reduce((length, chunk) => length + chunk.length, 0));
  let offset = 0;
  for (const chunk of chunks) {
    samples.set(chunk, offset);
    offset += chunk.length;
  }
  return samples;
}
