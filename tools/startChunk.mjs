import { existsSync, readdirSync } from 'node:fs';
import { resolve } from 'node:path';

const ID = '\0start';

/**
 * Modules shared by at least this many views go into one chunk. A lower number makes the chunk large, a higher one leaves many
 * small files.
 */
const SHARED_BY = 15;

/** Modules that every start needs although the page imports them dynamically. */
const startedModules = () =>
  [...readdirSync('ui').map((folder) => `ui/${folder}/feature.tsx`), 'ui/app/start.tsx']
    .filter((file) => existsSync(file))
    .map((file) => resolve(file));

/**
 * Vite plugin that bundles all modules of the page's start into one chunk. By default they would be 200 files that import one
 * another, and over a slow link each step of that chain costs a round trip. Two more chunks save requests: the buttons round the
 * chart, which load next, and the modules that many views share.
 * @returns {import('vite').Plugin}
 */
export function startChunk() {
  return {
    name: 'start-chunk',
    apply: 'build',
    config: () => ({
      build: {
        rolldownOptions: {
          checks: { ineffectiveDynamicImport: false }, // dynamic, so that a feature that fails can be left out
          output: {
            codeSplitting: {
              groups: [
                { name: 'start', tags: ['$initial'] },
                { name: 'buttons', test: /[\\/]ui[\\/].*Button\.tsx$/ },
                { name: 'shared', minShareCount: SHARED_BY },
              ],
            },
            strictExecutionOrder: true, // these modules read the store, which must be open before they run
          },
        },
      },
    }),
    // A virtual entry that imports the modules of the start gives them the tag `$initial`. Its own chunk is empty and gets
    // deleted.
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
