/*
 * Opens two sessions in a row and checks that only the write begun in the second gets through.
 */
import { expect, test, vi } from 'vitest';
import { loadDatabase } from './cloud';
import { holdWrites } from './writeGate';

test('a write waits for its own session to be confirmed, and never goes out in the next one', async () => {
  const [ofFirstUser, ofNextUser] = [vi.fn(), vi.fn()];
  holdWrites();
  void loadDatabase().then(ofFirstUser);
  const release = holdWrites();
  const written = loadDatabase().then(ofNextUser);
  // Lets dynamic imports finish first, so that a module still loading can't be what keeps the
  // write back.
  await vi.dynamicImportSettled();
  expect(ofNextUser).not.toHaveBeenCalled();

  release();
  await written;
  expect(ofFirstUser).not.toHaveBeenCalled();
});
