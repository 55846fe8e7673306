import type { Documents } from '../backEnd';
import type { Keep } from '../state';
import { composeMelody } from './composeMelody';

/** The parts of an event's documentation that tell of an audio file. */
const AUDIO_PARTS = ['recording', 'manualRecording', 'automaticRecording', 'voicemail'] as const;
export type AudioPart = (typeof AUDIO_PARTS)[number];

/** The app writes events too: one that claims to have lasted for years would take all memory. */
const MAX_COMPOSED_SECONDS = 2 * 3600;

interface StoredEvent {
  call: { establishedAt?: Date | null; terminatedAt?: Date | null };
  documentation?: Partial<Record<AudioPart, { status?: string; visual?: { duration?: number } }>>;
}

/** The recordings and voicemails of inbox events, as MP3. What nobody really recorded is composed when asked for. */
export class AudioFiles {
  readonly #documents: Documents;
  /** Null marks a deleted file, which must not be composed anew. */
  readonly #files: Map<string, Uint8Array | null>;

  constructor(documents: Documents, keep: Keep) {
    this.#documents = documents;
    this.#files = keep('audioFiles', new Map());
  }

  put(eventPath: string, part: AudioPart, mp3: Uint8Array): void {
    this.#files.set(`${eventPath}/${part}`, mp3);
  }

  async get(eventPath: string, part: AudioPart): Promise<Uint8Array | undefined> {
    const seconds = this.#findLength(eventPath, part);
    const stored = this.#files.get(`${eventPath}/${part}`);
    if (seconds === undefined || stored === null) return undefined;
    return stored ?? composeMelody(`${eventPath}/${part}`, Math.min(seconds, MAX_COMPOSED_SECONDS));
  }

  has(eventPath: string, part: AudioPart): boolean {
    return (
      this.#findLength(eventPath, part) !== undefined && this.#files.get(`${eventPath}/${part}`) !== null
    );
  }

  delete(eventPath: string, part: AudioPart): void {
    this.#files.set(`${eventPath}/${part}`, null);
  }

  /** For the end of the event itself. */
  forget(eventPath: string): void {
    for (const part of AUDIO_PARTS) this.#files.delete(`${eventPath}/${part}`);
  }

  /** In seconds; nothing unless the event says that the file is ready. */
  #findLength(eventPath: string, part: AudioPart): number | undefined {
    const event = this.#documents.get(eventPath) as StoredEvent | undefined;
    const { status, visual } = event?.documentation?.[part] ?? {};
    if (!event || status !== 'success') return visual?.duration;
    const { establishedAt, terminatedAt } = event.call;
    return Math.max(1, establishedAt && terminatedAt ? (+terminatedAt - +establishedAt) / 1000 : 0);
  }
}
