import { defineConfig } from 'vite';

/** The host, and the programs that it starts for the tides, for converting cells and for the camera. Packages stay outside and are loaded from node_modules. */
export default defineConfig({
  publicDir: false,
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
      output: { chunkFileNames: '[name].js' }, // beside main.js, so that paths stay true
    },
  },
});
