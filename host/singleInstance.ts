import { createHash } from 'node:crypto';
import { resolve } from 'node:path';
import { plainText, type Routes } from './loopbackServer';

const PATH = '/show-window';

/**
 * Header that identifies the data folder. It also keeps web pages out: browsers send custom headers only to servers that allow
 * them by CORS.
 */
const HEADER = 'x-brivanta-data';

/** Identifies an instance by its data folder: a second one with the same folder must not run. */
const instanceId = (userDataFolder: string) =>
  createHash('sha256').update(resolve(userDataFolder)).digest('hex').slice(0, 32);

/** The route by which a second start asks the running program to show its window. */
export function showWindowRoute(userDataFolder: string, show: () => void): Routes {
  return {
    [PATH]: ({ headers }) => {
      if (headers[HEADER] !== instanceId(userDataFolder)) return plainText(403, 'For this program only');
      show();
      return { status: 204 };
    },
  };
}

/** Asks a running instance to show its window. False when none is running. */
export async function showRunningInstance(port: number, userDataFolder: string): Promise<boolean> {
  const response = await fetch(`http://127.0.0.1:${port}${PATH}`, {
    method: 'POST',
    headers: { [HEADER]: instanceId(userDataFolder) },
    signal: AbortSignal.timeout(5000),
  }).catch(() => null);
  return response?.status === 204;
}
