import { createHash } from 'node:crypto';
import { readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import { join, relative, sep } from 'node:path';
import { build } from 'vite';

/** Larger files aren't cached in advance, only when the page first requests them. */
const LARGEST_BYTES = 8_000_000;

const digest = (content) => createHash('sha256').update(content).digest('hex').slice(0, 8);

/** Paths of a folder's files, each with a digest of its content. */
function filesIn(folder) {
  const paths = readdirSync(folder, { recursive: true })
    .map((name) => join(folder, name))
    .filter((path) => {
      const stat = statSync(path);
      return stat.isFile() && stat.size <= LARGEST_BYTES && !path.endsWith('.map');
    })
    .sort();
  return Object.fromEntries(
    paths.map((path) => [relative(folder, path).split(sep).join('/'), digest(readFileSync(path))]),
  );
}

/** Scripts and style sheets up to this length go into bundles. Larger ones are few, and some are in the browser's cache already. */
const SMALL_BYTES = 20_000;

/** Length of a bundle. One that is lost with the network costs only a few seconds, even over a slow link. */
const BUNDLE_BYTES = 250_000;

/** Writes the small built files once more, in bundles: JSON objects of texts by address. Returns the addresses of the bundles. */
function writeBundles(folder, names) {
  const bundles = [{}];
  let length = 0;
  for (const name of names.filter((name) => /^assets\/.*\.(js|css)$/.test(name))) {
    const text = readFileSync(join(folder, name), 'utf8');
    if (text.length > SMALL_BYTES) continue;
    if (length + text.length > BUNDLE_BYTES) {
      bundles.push({});
      length = 0;
    }
    bundles.at(-1)[name] = text;
    length += text.length;
  }
  return bundles.map((texts) => {
    const content = JSON.stringify(texts);
    const name = `assets/bundle-${digest(content)}.json`;
    writeFileSync(join(folder, name), content);
    return name;
  });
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
        define: {
          APP_FILES: JSON.stringify({ ...startPage, ...files }),
          APP_BUNDLES: JSON.stringify(writeBundles(outDir, Object.keys(files))),
        },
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
