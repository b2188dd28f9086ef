import { createHash } from 'node:crypto';
import { resolve } from 'node:path';
import { plainText, type Routes } from './loopbackServer';

const PATH = '/show-window';

/** Keeps web pages out: browsers send such a header only to servers that allow it, and this one doesn't. */
const HEADER = 'x-brivanta-data';

/** Two starts belong together when they use the same data folder. */
const nameOf = (userDataFolder: string) =>
  createHash('sha256').update(resolve(userDataFolder)).digest('hex').slice(0, 32);

/** For the running program: answers a second start by bringing its window to the front. */
export function laterStarts(userDataFolder: string, show: () => void): Routes {
  return {
    [PATH]: ({ headers }) => {
      if (headers[HEADER] !== nameOf(userDataFolder)) return plainText(403, 'For this program only');
      show();
      return { status: 204 };
    },
  };
}

/** For a second start: whether the program runs already. If so, it has brought its window to the front. */
export async function showRunningInstance(port: number, userDataFolder: string): Promise<boolean> {
  const answer = await fetch(`http://127.0.0.1:${port}${PATH}`, {
    method: 'POST',
    headers: { [HEADER]: nameOf(userDataFolder) },
    signal: AbortSignal.timeout(5000),
  }).catch(() => null);
  return answer?.status === 204;
}
