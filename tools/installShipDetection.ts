import { mkdir, rename, rm } from 'node:fs/promises';
import { dirname } from 'node:path';
import { installLookout, isInstalled } from '../host/services/shipDetection/installLookout';

// Installs the ship detection for the tests, with the program's own installer: node tools/run.mjs tools/installShipDetection.ts FOLDER
const folder = process.argv[2] as string;
if (!isInstalled(folder)) {
  const temporary = `${folder}.${process.pid}`; // another run of the tests may be installing it at the same time
  await mkdir(dirname(folder), { recursive: true });
  await installLookout(temporary, () => {}, new AbortController().signal);
  await rm(folder, { recursive: true, force: true });
  await rename(temporary, folder).catch(() => rm(temporary, { recursive: true }));
}
