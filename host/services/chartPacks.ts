import { stat } from 'node:fs/promises';
import { join } from 'node:path';
import type { ChartPackDownload, ChartPackProgress } from '../../common/chartPacks';
import { downloadFile } from '../download';
import { type BridgeOf, type Host, type LocalService, news, question } from '../localService';
import { downloadFailure } from '../outgoing';
import { isPlain } from './enc/convertedCharts';
import { FetchedPacks } from './tiles/fetchedPacks';
import { tileServerOf } from './tiles/tileServerOf';

/** Fetches packs of chart tiles to disk, however large, and links them as the sailor's own charts are. */
export const service = (host: Host) => {
  const server = tileServerOf(host);
  const packs = new FetchedPacks(join(host.environment.userDataFolder, 'charts'), host.settings);
  const running = new Map<string, AbortController>();
  let tellProgress: (progress: ChartPackProgress) => void = () => {};

  async function download(id: string, url: string): Promise<ChartPackDownload> {
    if (!isPlain(id)) return { error: `Not a chart's id: ${id}` };
    if (running.has(id)) return { error: `Download already in progress for ${id}` };
    const cancel = new AbortController();
    running.set(id, cancel);
    const path = packs.pathOf(id);
    try {
      let toldMs = 0;
      await packs.bringBack(path);
      const isThere = await stat(path).catch(() => null);
      if (!isThere) {
        await downloadFile({
          url,
          path,
          signal: cancel.signal,
          onProgress(received, total) {
            if (Date.now() - toldMs < 250 && received !== total) return;
            toldMs = Date.now();
            tellProgress({ id, received, total });
          },
        });
        await packs.add(path);
      }
      const { chart, reason } = server.tryMount(path);
      if (!chart) {
        await packs.remove(path);
        throw new Error(reason);
      }
      return { chart, sizeBytes: (await stat(path)).size };
    } catch (error) {
      return cancel.signal.aborted ? null : { error: downloadFailure(error) };
    } finally {
      running.delete(id);
    }
  }

  return {
    runs: {
      start: () => packs.deleteLeftOvers(),
      stop() {
        for (const cancel of running.values()) cancel.abort();
      },
    },
    bridge: {
      chartPacks: {
        download: question('chartPacks:download', download),
        /** What has come stays, and the next download goes on with it. */
        cancel: question('chartPacks:cancel', (id: string) => running.get(id)?.abort()),
        /** Deletes the file of a chart that was fetched here, and no other one. */
        remove: question('chartPacks:remove', (filePath: string) => packs.remove(filePath)),
        /** False when the file is gone for good. */
        bringBack: question('chartPacks:bringBack', (filePath: string) => packs.bringBack(filePath)),
        onProgress: news<ChartPackProgress>('chartPacks:progress', (tell) => {
          tellProgress = tell;
        }),
      },
    },
  } satisfies LocalService;
};

declare module '../../common/desktopBridge' {
  interface DesktopBridge extends BridgeOf<typeof service> {}
}
