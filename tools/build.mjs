// Builds the page into dist/page, which any web server can serve, and the host into dist/host.
import { copyFileSync, readdirSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { root, setUp } from './setup.mjs';

const SOURCES = ['common', 'config', 'content', 'data', 'docs', 'host', 'offline', 'ui', 'package-lock.json'];
const CONFIGS = ['vite.config.ts', 'vite.host.config.ts'];

/** The built host. It is built last, so its file's time is the time of the whole build. */
export const hostProgram = join(root, 'dist/host/main.js');

/** Builds the host and, unless `page` is false, the page. */
export async function build({ page = true } = {}) {
  process.chdir(root);
  const vite = await import('vite');
  if (page) {
    await vite.build({ configFile: 'vite.config.ts', logLevel: 'warn' });
    copyFileSync('config/services.json', 'dist/page/services.json'); // configures the web application
  }
  await vite.build({ configFile: 'vite.host.config.ts', logLevel: 'warn' });
}

/** Whether the last build is newer than all sources. */
export function isBuilt() {
  const builtMs = changedMs(hostProgram);
  return [...SOURCES, ...CONFIGS].every((source) => newestMs(join(root, source)) < builtMs);
}

/** Latest modification time below a path. Folders count too, since deleting a file changes only its folder. */
function newestMs(path) {
  const stat = statSync(path, { throwIfNoEntry: false });
  if (!stat?.isDirectory()) return stat?.mtimeMs ?? 0;
  return Math.max(stat.mtimeMs, ...readdirSync(path).map((name) => newestMs(join(path, name))));
}

const changedMs = (path) => statSync(path, { throwIfNoEntry: false })?.mtimeMs ?? 0;

if (import.meta.url === pathToFileURL(process.argv[1]).href) {
  await setUp();
  await build();
}
