import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { defineConfig, mergeConfig } from 'vitest/config';
import page from './vite.config.ts';

const WINDOWS = join(import.meta.dirname, 'host/windowsForTests.mjs');

/** The unit tests. They have a file of their own, because `npm start` builds the page without the packages for tests. */
export default mergeConfig(
  page,
  defineConfig({
    test: {
      // Generous timeouts, so that tests don't fail on a busy computer.
      testTimeout: 120_000,
      hookTimeout: 120_000,
      env: { TZ: 'UTC' }, // tests expect local times in UTC, wherever this computer is
      setupFiles: 'tools/vitestSetup.ts',
      root: '.',
      exclude: ['test/**', 'node_modules/**', 'dist/**'],
      projects: [
        { extends: true, test: { name: 'here', include: ['**/*.test.ts', '**/*.test.tsx'] } },
        // Tests with files and child processes run a second time under simulated restrictions of Windows.
        {
          extends: true,
          test: {
            name: 'windows',
            include: process.platform === 'linux' ? ['host/**/*.test.ts', 'tools/launch.test.ts'] : [],
            setupFiles: ['tools/vitestSetup.ts', WINDOWS],
            env: { NODE_OPTIONS: `--import=${pathToFileURL(WINDOWS)}`, LIKE_WINDOWS: '1' },
          },
        },
      ],
    },
  }),
);
