import { startProgram } from '../childProgram';

const OPENERS: Partial<Record<NodeJS.Platform, [program: string, ...args: string[]]>> = {
  darwin: ['open'],
  win32: ['rundll32', 'url.dll,FileProtocolHandler'],
};

/** Opens a web or mail address with the system's own program for it. Any other kind of address is ignored. */
export async function openExternal(address: string): Promise<void> {
  const url = URL.canParse(address) ? new URL(address) : null;
  if (!url || !['http:', 'https:', 'mailto:'].includes(url.protocol)) return;
  const [program, ...args] = OPENERS[process.platform] ?? ['xdg-open'];
  const { process: opener, exited } = startProgram(program, [...args, url.href], {
    stdio: 'ignore',
    detached: true, // the sailor's browser stays open when Brivanta ends
  });
  opener.unref();
  const { error } = await exited;
  if (error) console.error(`[main] ${url.href} can't be opened: ${error.message}`);
}
