import { defineConfig, mergeConfig } from 'vitest/config';
import viteConfig from './vite.config.ts';

const project = (name: string, include: string[], test: object) => ({
  extends: true as const,
  test: { name, include, ...test },
});

export default mergeConfig(
  viteConfig,
  defineConfig({
    test: {
      projects: [
        project('unit', ['{src,scripts}/**/*.test.{ts,tsx}'], {
          testTimeout: 30_000,
          environment: 'jsdom',
          setupFiles: ['tests/setup.ts'],
          restoreMocks: true,
        }),
        // The local service alone, spoken to as no app would.
        project('service', ['tests/service/*.test.ts'], {
          environment: 'node',
          testTimeout: 60_000,
          hookTimeout: 60_000,
          expect: { poll: { timeout: 20_000 } },
        }),
        // Each file starts its own service on a free port and drives Chromium against it.
        project('browser', ['tests/browser/**/*.test.ts'], {
          environment: 'node',
          globalSetup: ['tests/browser/build.ts'],
          testTimeout: 120_000,
          hookTimeout: 120_000,
          expect: { poll: { timeout: 20_000 } },
        }),
      ],
    },
  }),
);
