// `npm start`: builds Brivanta if its sources have changed, and runs it. With --dev the page reloads on every change.
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { build, hostProgram, isBuilt } from './build.mjs';
import { launch } from './launch.mjs';
import { needsWritableFolder, root, setUp } from './setup.mjs';

const dev = process.argv.includes('--dev');

if (process.platform === 'win32') {
  const speaksFrench = Intl.DateTimeFormat().resolvedOptions().locale.startsWith('fr');
  // Title of the console window. It warns the user not to close it.
  process.title = speaksFrench
    ? 'Brivanta : fermer cette fenêtre arrête toutes les veilles'
    : 'Brivanta: closing this window ends all watches';
}

setUp();
if (dev) await build({ page: false });
else if (!isBuilt()) {
  needsWritableFolder();
  console.log('Building Brivanta...');
  await build();
}

const read = (file) => JSON.parse(readFileSync(file, 'utf8'));

/** Key that verifies updates. Errors in the file named by `BRIVANTA_SERVICES` are ignored: the host reports them. */
function publicKey() {
  const { appUpdates } = read(join(root, 'config/services.json'));
  try {
    return read(process.env.BRIVANTA_SERVICES).appUpdates?.key ?? appUpdates.key;
  } catch {
    return appUpdates.key;
  }
}

process.exit(
  await launch({
    root,
    program: hostProgram,
    args: process.argv.slice(2),
    version: read(join(root, 'package.json')).version,
    publicKey: dev ? '' : publicKey(),
  }),
);
