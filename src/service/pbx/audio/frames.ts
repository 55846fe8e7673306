/** All audio inside the service is 20 ms of 16-bit mono samples at a time. */
export const SAMPLE_RATE = 48_000;
export const FRAME_MS = 20;
export const FRAME_SAMPLES = (SAMPLE_RATE * FRAME_MS) / 1000;

export type Frame = Int16Array;

/** Something that can be listened to; nothing while it is quiet. */
export interface Speaker {
  read(): Frame | undefined;
}

/** Something that hears. */
export interface Listener {
  write(frame: Frame): void;
}

export type AudioEnd = Speaker & Listener;
