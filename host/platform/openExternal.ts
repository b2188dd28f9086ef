import { setTimeout as pause } from 'node:timers/promises';
import { startProgram } from '../childProgram';

const OPENERS: Partial<Record<NodeJS.Platform, [program: string, ...args: string[]]>> = {
  darwin: ['open'],
  win32: ['rundll32', 'url.dll,FileProtocolHandler'],
};

/** Opens a file or address with the system's own program for it. Resolves when the opener has exited. */
function startOpener(target: string) {
  const [program, ...args] = OPENERS[process.platform] ?? ['xdg-open'];
  const { process: opener, exited } = startProgram(program, [...args, target], {
    stdio: 'ignore',
    detached: true, // the opened program must outlive Brivanta
  });
  opener.unref();
  return exited;
}

/** Opens a web or mail address in the system's browser or mail program. Any other kind of address is ignored. */
export async function openExternal(address: string): Promise<void> {
  const url = URL.canParse(address) ? new URL(address) : null;
  if (!url || !['http:', 'https:', 'mailto:'].includes(url.protocol)) return;
  const { error, code } = await startOpener(url.href);
  if (error || code) console.error(`[main] ${url.href} can't be opened: ${error?.message ?? `code ${code}`}`);
}

/** If the opener still runs after this time, it is assumed to have opened the file. */
const FAILS_WITHIN_MS = 3000;

/** Opens a file that this program has written. False when the system has no program for it. */
export async function openFile(path: string): Promise<boolean> {
  const exit = await Promise.race([startOpener(path), pause(FAILS_WITHIN_MS)]);
  return !exit || exit.code === 0;
}
