/*
 * Takes a pack from its address to a mounted chart: the file is restored, found or downloaded, and
 * then handed to the tile server. Downloads of different packs can run side by side, each with its
 * own controller in `running`, through which the page cancels one and the program's end cancels
 * all. Failures reach the page as a `fault` in the result.
 */
import { stat } from 'node:fs/promises';
import { join } from 'node:path';
import type { ChartPackDownload, ChartPackProgress } from '../../common/chartPacks';
import { Fault, reportOf } from '../../common/fault';
import { downloadFile } from '../download';
import { type BridgeOf, bridgeEvent, bridgeMethod, type Host, type LocalService } from '../localService';
import { isSafeId } from './enc/convertedCharts';
import { FetchedPacks } from './tiles/fetchedPacks';
import { tileServerOf } from './tiles/tileServerOf';

const REPORT_EVERY_MS = 250;

/** Downloads packs of chart tiles, and links them to the tile server like the sailor's own charts. */
export const service = (host: Host) => {
  const server = tileServerOf(host);
  const packs = new FetchedPacks(join(host.environment.userDataFolder, 'charts'), host.settings);
  const running = new Map<string, AbortController>();
  let emitProgress: (progress: ChartPackProgress) => void = () => {};

  async function download(id: string, url: string): Promise<ChartPackDownload> {
    // The id determines the file's path, so it is checked before anything uses it.
    if (!isSafeId(id)) return { fault: reportOf(`Not a chart's id: ${id}`) };
    if (running.has(id))
      return {
        fault: {
          words: [`Download already in progress for ${id}`, `${id} est déjà en cours de téléchargement`],
        },
      };
    const cancel = new AbortController();
    // Registered before the first await, so that a second call for the same id already finds it.
    running.set(id, cancel);
    const path = packs.pathOf(id);
    try {
      let reportedAtMs = 0;
      // A pack removed less than a minute ago is restored first. The check below then finds it,
      // and no download is needed.
      await packs.bringBack(path);
      const existing = await stat(path).catch(() => null);
      if (!existing) {
        await downloadFile({
          url,
          path,
          signal: cancel.signal,
          onProgress(received, total) {
            // At most one report in 250 ms, except that the final one, with everything received,
            // is let through so that the display can reach the end.
            if (Date.now() - reportedAtMs < REPORT_EVERY_MS && received !== total) return;
            reportedAtMs = Date.now();
            emitProgress({ id, received, total });
          },
        });
        await packs.add(path);
      }
      // Done for a file that was already there too, so a repeated call still returns its chart.
      const { chart, reason } = server.tryMount(path);
      if (!chart) {
        await packs.remove(path);
        throw new Fault(reason);
      }
      return { chart, sizeBytes: (await stat(path)).size };
    } catch (error) {
      // Null tells the page that the download was cancelled, which isn't a fault to show.
      return cancel.signal.aborted ? null : { fault: reportOf(error) };
    } finally {
      // Needed after failures as well, or the id would be refused as in progress from then on.
      running.delete(id);
    }
  }

  return {
    lifecycle: {
      start: () => packs.deleteLeftovers(),
      stop() {
        for (const cancel of running.values()) cancel.abort();
      },
    },
    bridge: {
      chartPacks: {
        download: bridgeMethod('chartPacks:download', download),
        /** Stops a download. The next download of the same pack resumes it. */
        cancel: bridgeMethod('chartPacks:cancel', (id: string) => running.get(id)?.abort()),
        /** Deletes a downloaded pack after a minute, in which `bringBack` can restore it. Ignores all other files. */
        remove: bridgeMethod('chartPacks:remove', (filePath: string) => packs.remove(filePath)),
        /** Undoes `remove`. False when the file is already deleted. */
        bringBack: bridgeMethod('chartPacks:bringBack', (filePath: string) => packs.bringBack(filePath)),
        onProgress: bridgeEvent<ChartPackProgress>('chartPacks:progress', (emit) => {
          emitProgress = emit;
        }),
      },
    },
  } satisfies LocalService;
};

declare module '../../common/desktopBridge' {
  interface DesktopBridge extends BridgeOf<typeof service> {}
}
