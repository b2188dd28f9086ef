// How much the built page loads before its chart is there, packed as a web server sends it. Fails when that is too much.
import { readFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { gzipSync } from 'node:zlib';
import { root } from './setup.mjs';

const MOST_KB = 500;
const page = join(root, 'dist/page');
const filesIn = (text, pattern) => [...text.matchAll(pattern)].map(([, name]) => basename(name));

/** The page's own files, and whatever these can't begin without. */
function startFiles(names, found = new Map()) {
  for (const name of names.filter((name) => !found.has(name))) {
    const text = readFileSync(join(page, 'assets', name), 'utf8');
    found.set(name, text);
    startFiles(filesIn(text, /(?:\bfrom|\bimport)\s*["']\.\/([^"']+\.js)["']/g), found);
  }
  return found;
}

const index = readFileSync(join(page, 'index.html'), 'utf8');
const entry = filesIn(index, /(?:src|href)="([^"]+\.(?:js|css))"/g);
// The entry opens the store of what was saved, and then loads the program.
const program = entry.flatMap((name) =>
  filesIn(readFileSync(join(page, 'assets', name), 'utf8'), /["'`]\.\/([^"'`]+\.(?:js|css))["'`]/g),
);
const files = startFiles([...entry, ...program]);
const kb = [...files.values()].reduce((sum, text) => sum + gzipSync(text).length, 0) / 1000;
console.log(`   ${Math.round(kb)} kB before the chart, of ${MOST_KB} at most`);
process.exit(kb > MOST_KB ? 1 : 0);
