// Builds Brivanta if its sources have changed, and runs it. With --dev the page reloads on every change.
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { inSystemLanguage } from '../host/inSystemLanguage.mjs';
import { build, hostProgram, isBuilt } from './build.mjs';
import { launch } from './launch.mjs';
import { needsWritableFolder, root, setUp } from './setup.mjs';

const dev = process.argv.includes('--dev');

if (process.platform === 'win32') {
  // Title of the console window. It warns the user not to close it.
  process.title = inSystemLanguage(
    'Brivanta: closing this window ends all watches',
    'Brivanta : fermer cette fenêtre arrête toutes les veilles',
  );
}

await setUp();
if (dev) await build({ page: false });
else if (!isBuilt()) {
  needsWritableFolder();
  console.log(
    inSystemLanguage(
      'Preparing Brivanta: up to a minute...',
      'Préparation de Brivanta : une minute au plus...',
    ),
  );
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
