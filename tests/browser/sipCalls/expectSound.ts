/*
 * Polls a level until it exceeds 0.01 or falls below 0.003; a level between, such as 0.005,
 * satisfies neither.
 */
import { expect } from 'vitest';

/** Levels from 0 to 1. */
export const SILENCE = 0.003;
const SOUND = 0.01;

type ReadLevel = () => number | Promise<number>;

export const expectSound = (read: ReadLevel) => expect.poll(read).toBeGreaterThan(SOUND);
export const expectSilence = (read: ReadLevel) => expect.poll(read).toBeLessThan(SILENCE);
