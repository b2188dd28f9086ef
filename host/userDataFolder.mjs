// Plain JavaScript, because the launcher needs it too.
import { homedir } from 'node:os';
import { join } from 'node:path';

/**
 * Returns the folder for settings, downloads, caches and the window's browser profile.
 * @param {Record<string, string | undefined>} [env]
 */
export function userDataFolder(env = process.env) {
  return env.BRIVANTA_DATA || join(systemDataFolder(env), 'Brivanta');
}

/** @param {Record<string, string | undefined>} env */
function systemDataFolder(env) {
  if (process.platform === 'win32') return env.APPDATA || join(homedir(), 'AppData/Roaming');
  if (process.platform === 'darwin') return join(homedir(), 'Library/Application Support');
  return env.XDG_DATA_HOME || join(homedir(), '.local/share');
}
