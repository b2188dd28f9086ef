import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import react from '@vitejs/plugin-react';
import { defineConfig } from 'vitest/config';
import { manualPages } from './tools/manualPages.mjs';
import { offlineInterceptor } from './tools/offlineInterceptor.mjs';
import { startChunk } from './tools/startChunk.mjs';

const WINDOWS = join(import.meta.dirname, 'host/windowsForTests.mjs');

/** Build of the page, and the unit tests. The host is built by vite.host.config.ts. */
export default defineConfig({
  root: 'ui/page',
  base: './',
  publicDir: 'public',
  assetsInclude: ['**/*.bin'],
  plugins: [react(), startChunk(), manualPages(), offlineInterceptor('offline/sw.ts')],
  build: { outDir: '../../dist/page', emptyOutDir: true, target: 'es2023', chunkSizeWarningLimit: 1500 },
  worker: { format: 'es' },
  test: {
    // Generous timeouts, so that tests don't fail on a busy computer.
    testTimeout: 120_000,
    hookTimeout: 120_000,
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
});
