import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import react from '@vitejs/plugin-react';
import { defineConfig } from 'vitest/config';
import { manualPages } from './tools/manualPages.mjs';
import { offlineInterceptor } from './tools/offlineInterceptor.mjs';
import { startChunk } from './tools/startChunk.mjs';

const WINDOWS = join(import.meta.dirname, 'host/windowsForTests.mjs');

/** The page. The host has a build of its own: vite.host.config.ts. */
export default defineConfig({
  root: 'ui/page',
  base: './',
  publicDir: 'public',
  plugins: [react(), startChunk(), manualPages(), offlineInterceptor('offline/sw.ts')],
  build: { outDir: '../../dist/page', emptyOutDir: true, target: 'es2023', chunkSizeWarningLimit: 1500 },
  worker: { format: 'es' },
  test: {
    // A busy computer is no fault of the program: only what stands still fails.
    testTimeout: 120_000,
    hookTimeout: 120_000,
    setupFiles: 'tools/patientTests.ts',
    root: '.',
    exclude: ['test/**', 'node_modules/**', 'dist/**'],
    projects: [
      { extends: true, test: { name: 'here', include: ['**/*.test.ts', '**/*.test.tsx'] } },
      // What touches files and programs, again as it would go on Windows.
      {
        extends: true,
        test: {
          name: 'windows',
          include: process.platform === 'linux' ? ['host/**/*.test.ts', 'tools/launch.test.ts'] : [],
          setupFiles: ['tools/patientTests.ts', WINDOWS],
          env: { NODE_OPTIONS: `--import=${pathToFileURL(WINDOWS)}`, LIKE_WINDOWS: '1' },
        },
      },
    ],
  },
});
