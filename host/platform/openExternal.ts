import { setTimeout as pause } from 'node:timers/promises';
import { startProgram } from '../childProgram';

const OPENERS: Partial<Record<NodeJS.Platform, [program: string, ...args: string[]]>> = {
  darwin: ['open'],
  win32: ['rundll32', 'url.dll,FileProtocolHandler'],
};

function startOpener(target: string) {
  const [program, ...args] = OPENERS[process.platform] ?? ['xdg-open'];
  const { process: opener, exited } = startProgram(program, [...args, target], {
    stdio: 'ignore',
    detached: true, // what it opens stays open when Brivanta ends
  });
  opener.unref();
  return exited;
}

/** Opens a web or mail address with the system's own program for it. Any other kind of address is ignored. */
export async function openExternal(address: string): Promise<void> {
  const url = URL.canParse(address) ? new URL(address) : null;
  if (!url || !['http:', 'https:', 'mailto:'].includes(url.protocol)) return;
  const { error } = await startOpener(url.href);
  if (error) console.error(`[main] ${url.href} can't be opened: ${error.message}`);
}

const REFUSED_WITHIN_MS = 3000;

/** Opens a file that this program has written. False when the system has no program for it. */
export async function openFile(path: string): Promise<boolean> {
  const exit = await Promise.race([startOpener(path), pause(REFUSED_WITHIN_MS)]);
  return !exit || exit.code === 0;
}
