import { createHash } from 'node:crypto';
import { readdirSync, readFileSync, statSync } from 'node:fs';
import { join, relative, sep } from 'node:path';
import { build } from 'vite';

/** Larger files aren't cached in advance, only when the page first requests them. */
const LARGEST_BYTES = 5_000_000;

const digest = (path) => createHash('sha256').update(readFileSync(path)).digest('hex').slice(0, 8);

/** Paths of a folder's files, each with a digest of its content. */
function filesIn(folder) {
  const paths = readdirSync(folder, { recursive: true })
    .map((name) => join(folder, name))
    .filter((path) => {
      const stat = statSync(path);
      return stat.isFile() && stat.size <= LARGEST_BYTES && !path.endsWith('.map');
    })
    .sort();
  return Object.fromEntries(paths.map((path) => [relative(folder, path).split(sep).join('/'), digest(path)]));
}

/**
 * Vite plugin that builds the offline interceptor, a service worker, with the list of the page's files that it has to cache.
 * @param {string} entry
 * @returns {import('vite').Plugin}
 */
export function offlineInterceptor(entry) {
  let page;
  return {
    name: 'offline-interceptor',
    apply: 'build',
    configResolved(config) {
      page = config;
    },
    async closeBundle(error) {
      if (error) return;
      const outDir = join(page.root, page.build.outDir);
      const files = filesIn(outDir);
      const startPage = { '': files['index.html'] }; // the page's address without a file name
      await build({
        configFile: false,
        logLevel: 'warn',
        publicDir: false,
        define: { APP_FILES: JSON.stringify({ ...startPage, ...files }) },
        build: {
          outDir,
          emptyOutDir: false,
          target: page.build.target,
          lib: { entry, formats: ['iife'], name: 'interceptor', fileName: () => 'sw.js' },
        },
      });
    },
  };
}
