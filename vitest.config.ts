import { defineConfig, mergeConfig } from 'vitest/config';
import { BaseSequencer, type TestSpecification } from 'vitest/node';
import { dropShellSettings } from './scripts/build.mjs';
import viteConfig from './vite.config.ts';

dropShellSettings();

const project = (name: string, include: string[], test: object) => ({
  extends: true as const,
  mode: 'demo',
  test: { name, include, ...test },
});

/** Those that take minutes, however short they are. */
const LONGEST = /(windows|login|callTrouble|callCard|callLogging|callLoggingInARow|aroundACall)\.test\.ts$/;

const rank = ({ moduleId, project }: TestSpecification) =>
  LONGEST.test(moduleId) ? 0 : project.name === 'browser' ? 1 : 2;

/** For tests of the browser; a slowed computer gets longer. */
const BROWSER_LIMIT_MS = process.env.SLOW_CPU ? 600_000 : 180_000;

/** Otherwise the largest files begin, and the last worker still has minutes to go when the others are through. */
class SlowOnesFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]) {
    return (await super.sort(files)).sort((a, b) => rank(a) - rank(b));
  }
}

export default mergeConfig(
  viteConfig,
  defineConfig({
    test: {
      maxWorkers: '100%',
      sequence: { sequencer: SlowOnesFirst },
      projects: [
        project('unit', ['src/**/*.test.{ts,tsx}'], {
          exclude: ['src/{main,service}/**'],
          testTimeout: 30_000,
          environment: 'jsdom',
          // Far quicker than a process of its own for each file.
          pool: 'vmThreads',
          setupFiles: ['tests/setup.ts'],
          restoreMocks: true,
        }),
        // What needs no page: the local service alone, spoken to as no app would, the shell and the scripts.
        project('node', ['{tests/service,src/{main,service},scripts}/**/*.test.ts'], {
          environment: 'node',
          testTimeout: 60_000,
          hookTimeout: 60_000,
          expect: { poll: { timeout: 20_000 } },
        }),
        // Each file starts its own service on a free port and drives Chromium against it.
        project('browser', ['tests/browser/**/*.test.ts'], {
          environment: 'node',
          globalSetup: ['tests/browser/build.ts'],
          // A worker keeps the service's code and its browser for the next file.
          isolate: false,
          testTimeout: BROWSER_LIMIT_MS,
          hookTimeout: BROWSER_LIMIT_MS,
          expect: { poll: { timeout: 40_000 } },
        }),
      ],
    },
  }),
);
