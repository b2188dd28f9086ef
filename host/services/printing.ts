import { mkdir, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { type BridgeOf, type Host, type LocalService, question } from '../localService';
import { openFile } from '../platform/openExternal';

/** Neither may stand in a file's name on Windows, and a name has its limits everywhere. */
const FORBIDDEN = /[\\/:*?"<>|\p{Cc}]+/gu;
const LONGEST_NAME = 55;

/** "2026-12-24 13.05.09 Étoile · Brest → Lisbon.pdf": printed twice, the first one may still be open. */
export function pdfName(title: string, at: Date): string {
  const time = at.toISOString().slice(0, 19).replace('T', ' ').replaceAll(':', '.');
  const words = title.replace(FORBIDDEN, ' ').replace(/\s+/g, ' ').trim();
  return `${time} ${[...words].slice(0, LONGEST_NAME).join('').trim()}.pdf`;
}

/** Prints without the print dialog, under which the page would stand still with all its alarms. */
export const service = ({ environment, window }: Host) =>
  ({
    bridge: {
      /** Makes a PDF of what the page shows on paper, and opens it. */
      printToPdf: question('print:toPdf', async (title: string) => {
        const pdf = await window()?.printToPdf();
        if (!pdf) throw new Error('There is no window');
        const folder = join(environment.userDataFolder, 'printed');
        await mkdir(folder, { recursive: true });
        const path = join(folder, pdfName(String(title), new Date()));
        await writeFile(path, pdf);
        return { path, isOpened: await openFile(path) };
      }),
    },
  }) satisfies LocalService;

declare module '../../common/desktopBridge' {
  interface DesktopBridge extends BridgeOf<typeof service> {}
}
