import { defineConfig } from 'vite';

/**
 * Build of the host, and of the programs and workers that it starts. Packages aren't bundled but loaded from node_modules.
 */
export default defineConfig({
  publicDir: false,
  assetsInclude: ['**/*.bin'],
  build: {
    ssr: true,
    outDir: 'dist/host',
    emptyOutDir: true,
    target: 'node20',
    sourcemap: true,
    rolldownOptions: {
      input: {
        main: 'host/main.ts',
        tideServer: 'host/services/tides/tideServer.ts',
        encConverter: 'host/services/enc/encConverter.ts',
        shipDetectionServer: 'host/services/shipDetection/shipDetectionServer.ts',
        heatwaveWorker: 'host/services/climate/heatwaveWorker.ts',
        shipSearchWorker: 'host/services/shipDetection/searchWorker.ts',
      },
      output: { chunkFileNames: '[name].js' }, // in the same folder as main.js, because of relative paths
    },
  },
});
