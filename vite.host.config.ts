import { defineConfig } from 'vite';

/** The host: one program for Node. Packages stay outside and are loaded from node_modules. */
export default defineConfig({
  publicDir: false,
  build: {
    ssr: 'host/main.ts',
    outDir: 'dist/host',
    emptyOutDir: true,
    target: 'node20',
    sourcemap: true,
    rolldownOptions: { output: { chunkFileNames: '[name].js' } }, // beside main.js, so that paths stay true
  },
});
