import { createHash } from 'node:crypto';
import { resolve } from 'node:path';
import { plainText, type Routes } from './loopbackServer';

const PATH = '/show-window';

/** No page can send it here: a header of one's own needs a permission that this server gives nobody. */
const HEADER = 'x-brivanta-data';

/** Two instances are the same when they keep their things in the same folder. */
const nameOf = (userDataFolder: string) =>
  createHash('sha256').update(resolve(userDataFolder)).digest('hex').slice(0, 32);

/** For the instance that runs: a later start of the program brings its window forward. */
export function laterStarts(userDataFolder: string, show: () => void): Routes {
  return {
    [PATH]: ({ headers }) => {
      if (headers[HEADER] !== nameOf(userDataFolder)) return plainText(403, 'For this program only');
      show();
      return { status: 204 };
    },
  };
}

/** For the later start: whether the program runs already and has shown its window. */
export async function showRunningInstance(port: number, userDataFolder: string): Promise<boolean> {
  const answer = await fetch(`http://127.0.0.1:${port}${PATH}`, {
    method: 'POST',
    headers: { [HEADER]: nameOf(userDataFolder) },
    signal: AbortSignal.timeout(5000),
  }).catch(() => null);
  return answer?.status === 204;
}
