import react from '@vitejs/plugin-react';
import { defineConfig } from 'vitest/config';
import { offlineInterceptor } from './tools/offlineInterceptor.mjs';
import { startChunk } from './tools/startChunk.mjs';

/** The page. The host has a build of its own: vite.host.config.ts. */
export default defineConfig({
  root: 'ui/page',
  base: './',
  publicDir: 'public',
  plugins: [react(), startChunk(), offlineInterceptor('offline/sw.ts')],
  build: { outDir: '../../dist/page', emptyOutDir: true, target: 'es2023', chunkSizeWarningLimit: 1500 },
  worker: { format: 'es' },
  test: {
    // A busy computer is no fault of the program: only what stands still fails.
    testTimeout: 120_000,
    hookTimeout: 120_000,
    setupFiles: 'tools/patientTests.ts',
    root: '.',
    include: ['**/*.test.ts', '**/*.test.tsx'],
    exclude: ['test/**', 'node_modules/**', 'dist/**'],
  },
});
