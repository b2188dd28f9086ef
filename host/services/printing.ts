import { mkdir, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { type BridgeOf, bridgeMethod, type Host, type LocalService } from '../localService';
import { openFile } from '../platform/openExternal';

/** Characters that Windows doesn't allow in file names. */
const FORBIDDEN = /[\\/:*?"<>|\p{Cc}]+/gu;
const MAX_TITLE_LENGTH = 75;

/**
 * The name of a print's file, such as "2026-12-24 13.05.09 Étoile · Brest → Lisbon.pdf". The time makes it unique, because an
 * earlier print may still be open. A long title is cut in its second part, the route's name, so that the date stays.
 */
export function pdfName(title: string, printedAt: Date): string {
  const time = printedAt.toISOString().slice(0, 19).replace('T', ' ').replaceAll(':', '.');
  const validTitle = title.replace(FORBIDDEN, ' ').replace(/\s+/g, ' ').trim();
  const parts = validTitle.split(' · ').map((part) => [...part]);
  const excess = parts.flat().length + 3 * (parts.length - 1) - MAX_TITLE_LENGTH;
  const name = parts[1] ?? parts[0];
  if (name && excess > 0) name.splice(Math.max(1, name.length - excess));
  return `${time} ${parts.map((part) => part.join('').trim()).join(' · ')}.pdf`;
}

/** Prints to a PDF, because the browser's print dialog would halt the page with all its alarms. */
export const service = ({ environment, window }: Host) =>
  ({
    bridge: {
      /** Saves the page's print view as a PDF, and opens it. */
      printToPdf: bridgeMethod('print:toPdf', async (title: string) => {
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
