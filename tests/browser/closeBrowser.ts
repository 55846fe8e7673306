/*
 * Closes the shared browser once the tests are done.
 */
import { afterAll } from 'vitest';
import { closeSharedBrowser } from './harness';

afterAll(closeSharedBrowser);
