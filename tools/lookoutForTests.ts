import { mkdir, rename, rm } from 'node:fs/promises';
import { dirname } from 'node:path';
import { installLookout, isInstalled } from '../host/services/shipDetection/installLookout';

/** Installs the camera's lookout as a sailor's press does, into the folder that is named. */
const folder = process.argv[2] as string;
if (!isInstalled(folder)) {
  const own = `${folder}.${process.pid}`; // another run of the tests may install it, too
  await mkdir(dirname(folder), { recursive: true });
  await installLookout(own, () => {}, new AbortController().signal);
  await rm(folder, { recursive: true, force: true });
  await rename(own, folder).catch(() => rm(own, { recursive: true }));
}
