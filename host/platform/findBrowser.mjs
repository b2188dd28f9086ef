// Plain JavaScript, because the set-up script needs it before any package is installed.
import { accessSync, constants } from 'node:fs';
import { delimiter, isAbsolute, join } from 'node:path';

const LINUX = [
  'chromium',
  'chromium-browser',
  'google-chrome-stable',
  'google-chrome',
  'microsoft-edge-stable',
];
const MAC = ['Chromium', 'Google Chrome', 'Microsoft Edge'];
const WINDOWS = ['Chromium', 'Google\\Chrome', 'Microsoft\\Edge'];

/**
 * The Chromium-based browser that draws the window: the one that BRIVANTA_BROWSER names, else one on PATH or in
 * the usual places.
 * @param {Record<string, string | undefined>} [env]
 * @returns {string | null} the program's path, or null when there is none
 */
export function findBrowser(env = process.env) {
  const names = env.BRIVANTA_BROWSER ? [env.BRIVANTA_BROWSER] : usualPlaces(env);
  const folders = (env.PATH ?? '').split(delimiter).filter(Boolean);
  const paths = names.flatMap((name) =>
    isAbsolute(name) ? [name] : folders.map((folder) => join(folder, name)),
  );
  return paths.find(canRun) ?? null;
}

/** @param {Record<string, string | undefined>} env */
function usualPlaces(env) {
  if (process.platform === 'darwin') {
    const folders = ['/Applications', join(env.HOME ?? '/', 'Applications')];
    return MAC.flatMap((name) => folders.map((folder) => `${folder}/${name}.app/Contents/MacOS/${name}`));
  }
  if (process.platform === 'win32') {
    const folders = [env.ProgramFiles, env['ProgramFiles(x86)'], env.LocalAppData].filter(
      (folder) => !!folder,
    );
    return WINDOWS.flatMap((name) =>
      folders.map(
        (folder) => `${folder}\\${name}\\Application\\${name.endsWith('Edge') ? 'msedge' : 'chrome'}.exe`,
      ),
    );
  }
  return LINUX;
}

/** @param {string} path */
function canRun(path) {
  try {
    accessSync(path, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}
