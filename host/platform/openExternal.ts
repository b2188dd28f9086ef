import { startProgram } from '../childProgram';

const OPENERS: Partial<Record<NodeJS.Platform, [program: string, ...args: string[]]>> = {
  darwin: ['open'],
  win32: ['rundll32', 'url.dll,FileProtocolHandler'],
};

/** Hands a web or mail address to the program that the system has for it. Any other kind of address goes nowhere. */
export async function openExternal(address: string): Promise<void> {
  const url = URL.canParse(address) ? new URL(address) : null;
  if (!url || !['http:', 'https:', 'mailto:'].includes(url.protocol)) return;
  const [program, ...args] = OPENERS[process.platform] ?? ['xdg-open'];
  const { process: opener, exited } = startProgram(program, [...args, url.href], {
    stdio: 'ignore',
    detached: true, // the sailor's browser outlives Brivanta
  });
  opener.unref();
  const { error } = await exited;
  if (error) console.error(`[main] ${url.href} can't be opened: ${error.message}`);
}
