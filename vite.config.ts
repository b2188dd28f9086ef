import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import { manualPages } from './tools/manualPages.mjs';
import { offlineInterceptor } from './tools/offlineInterceptor.mjs';
import { startChunk } from './tools/startChunk.mjs';

/** Build of the page. The host is built by vite.host.config.ts. */
export default defineConfig({
  root: 'ui/page',
  base: './',
  publicDir: 'public',
  assetsInclude: ['**/*.bin'],
  plugins: [react(), startChunk(), manualPages(), offlineInterceptor('offline/sw.ts')],
  build: {
    outDir: '../../dist/page',
    emptyOutDir: true,
    target: 'es2023',
    modulePreload: { polyfill: false },
    chunkSizeWarningLimit: 1500,
  },
  worker: { format: 'es' },
});
