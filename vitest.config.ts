import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import type { Plugin } from 'vite';
import { defineConfig, mergeConfig } from 'vitest/config';
import { BaseSequencer, type TestSpecification } from 'vitest/node';
import page from './vite.config.ts';

const WINDOWS = join(import.meta.dirname, 'host/windowsForTests.mjs');

/** The files that take the longest: at the end all other cores would wait for them. */
const LONG =
  /(clearOfLand|collisionWatch|computeIsochroneRoute|gaugesOfWater|nearbyHarbours|newestForecast|streamRouteAgentAnswer|useForecastAreas|useGroundingDetection)\.test\.ts$/;

/** Starts the longest files first. Vitest itself knows them only from an earlier run on the same computer. */
class LongFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    const sorted = await super.sort(files);
    const isLong = ({ moduleId }: TestSpecification) => LONG.test(moduleId);
    return [...sorted.filter(isLong), ...sorted.filter((file) => !isLong(file))];
  }
}

/** Reads data files from the disk. As text in a module, those of the land would take each test a second to load. */
const filesFromDisk: Plugin = {
  name: 'files-from-disk',
  enforce: 'pre',
  load(id) {
    const [file, query] = id.split('?');
    if (query !== 'inline' || !file?.endsWith('.bin')) return null;
    return `import { readFileSync } from 'node:fs';
      export default 'data:;base64,' + readFileSync(${JSON.stringify(file)}, 'base64');`;
  },
};

/** The unit tests. They have a file of their own, because `npm start` builds the page without the packages for tests. */
export default mergeConfig(
  page,
  defineConfig({
    plugins: [filesFromDisk],
    test: {
      // Generous timeouts, so that tests don't fail on a busy computer.
      testTimeout: 120_000,
      hookTimeout: 120_000,
      expect: { poll: { timeout: 100_000 } },
      env: { TZ: 'UTC' }, // tests expect local times in UTC, wherever this computer is
      setupFiles: 'tools/vitestSetup.ts',
      sequence: { sequencer: LongFirst },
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
            exclude: ['host/services/tides/**'], // they only compute
            setupFiles: ['tools/vitestSetup.ts', WINDOWS],
            env: { NODE_OPTIONS: `--import=${pathToFileURL(WINDOWS)}`, LIKE_WINDOWS: '1' },
          },
        },
      ],
    },
  }),
);
