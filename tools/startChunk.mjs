import { existsSync, readdirSync } from 'node:fs';
import { resolve } from 'node:path';

const ID = '\0start';

/** Modules that at least so many views share go into one chunk. Fewer makes it large, more leaves many small files. */
const SHARED_BY = 15;

/** What the page imports dynamically, and all the same at each start. */
const startedModules = () =>
  [...readdirSync('ui').map((folder) => `ui/${folder}/feature.tsx`), 'ui/app/start.tsx']
    .filter((file) => existsSync(file))
    .map((file) => resolve(file));

/**
 * Puts all that each start of the page needs into one chunk. Left to the bundler it is 200 files that import one another,
 * and over a slow link each step of that chain costs a round trip. Two more chunks are there for the same reason, because a
 * browser asks a server for six files at a time: the buttons round the chart, which come next, and what most views share.
 * @returns {import('vite').Plugin}
 */
export function startChunk() {
  return {
    name: 'start-chunk',
    apply: 'build',
    config: () => ({
      build: {
        rolldownOptions: {
          checks: { ineffectiveDynamicImport: false }, // the features' imports are dynamic for the sake of their order
          output: {
            codeSplitting: {
              groups: [
                { name: 'start', tags: ['$initial'] },
                { name: 'buttons', test: /[\\/]ui[\\/].*Button\.tsx$/ },
                { name: 'shared', minShareCount: SHARED_BY },
              ],
            },
            strictExecutionOrder: true, // these modules read the store, which opens first
          },
        },
      },
    }),
    // An entry that imports them makes them `$initial`. Its own chunk is empty.
    buildStart() {
      this.emitFile({ type: 'chunk', id: ID });
    },
    resolveId: (id) => (id === ID ? ID : null),
    load: (id) =>
      id === ID
        ? startedModules()
            .map((file) => `import ${JSON.stringify(file)};`)
            .join('\n')
        : null,
    generateBundle(_, bundle) {
      for (const [file, chunk] of Object.entries(bundle))
        if (chunk.type === 'chunk' && chunk.facadeModuleId === ID) delete bundle[file];
    },
  };
}
