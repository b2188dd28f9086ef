import type { MountedChart } from '../../common/mbtiles';
import { TextError } from '../core/i18n/textError';
import type { Text } from '../core/i18n/texts';
import { desktopBridge } from '../core/net/desktopBridge';
import { hasTiles, type MbtilesChartRecord, openChartDatabase, tileKey } from './chartDatabase';
import type { MbtilesImportProgress } from './copyChart';
import type { ImportNews } from './importChartWorker';
import { addToLibrary, chartsInLibrary, removeFromLibrary } from './libraryList';
import { importFailure } from './texts';

/** An import holds the whole file in memory. */
const LARGEST_COPY_BYTES = 2 * 1024 ** 3;

/** Charts that are read from the host, and not from the page's own store. */
const mountedCharts = new Set<string>();

export const registerMountedChart = (chartId: string) => void mountedCharts.add(chartId);
export const unregisterMountedChart = (chartId: string) => void mountedCharts.delete(chartId);

/** Copies a chart into the library. Fails with words for the sailor. */
export async function importMBTiles(
  file: File,
  onProgress?: (progress: MbtilesImportProgress) => void,
): Promise<MbtilesChartRecord> {
  if (file.size > LARGEST_COPY_BYTES) {
    throw failure(desktopBridge() ? importFailure.tooLargeButLinkable : importFailure.tooLarge, file);
  }
  onProgress?.({ phase: 'reading', current: 0, total: file.size });
  void navigator.storage?.persist?.(); // or the browser may clear the charts when the disk fills up
  const worker = new Worker(new URL('./importChartWorker.ts', import.meta.url), { type: 'module' });
  const chart = new Promise<MbtilesChartRecord>((resolve, reject) => {
    worker.onmessage = ({ data: news }: MessageEvent<ImportNews>) => {
      if ('progress' in news) onProgress?.(news.progress);
      else if ('chart' in news) resolve(news.chart);
      else reject(failure(reasonFor(news.failure.name), file, news.failure.message));
    };
    worker.onerror = ({ message }) => reject(failure(importFailure.broken, file, message));
    worker.postMessage(file);
  });
  return chart.finally(() => worker.terminate());
}

function failure(text: Text, { name }: File, reason = '') {
  return new TextError(text, { name, reason });
}

function reasonFor(errorName: string): Text {
  if (errorName === 'QuotaExceededError') return importFailure.noRoom;
  if (/^Not(Readable|Found|Allowed)Error$/.test(errorName)) return importFailure.unreadable;
  return errorName === 'Error' ? importFailure.noChart : importFailure.broken;
}

/** Keeps a chart that the host reads where it lies. */
export async function addMountedChart({ chart, sizeBytes }: MountedChart): Promise<MbtilesChartRecord> {
  const format = ['png', 'jpg', 'webp', 'pbf'].includes(chart.format) ? chart.format : 'png';
  const record: MbtilesChartRecord = {
    ...chart,
    format,
    tileCount: 0,
    importedAt: Date.now(),
    sizeBytes,
    source: 'mounted',
  };
  addToLibrary([record]);
  registerMountedChart(record.id);
  return record;
}

let tellUnread = () => {};
/** Calls the listener when a copied tile can't be read, though the chart may have it. */
export function whenUnread(listener: () => void): void {
  tellUnread = listener;
}

/** Also those whose copied tiles are lost, or can't be read. */
export async function listCharts(): Promise<MbtilesChartRecord[]> {
  const known = chartsInLibrary();
  const listed = (charts: MbtilesChartRecord[]) => {
    for (const { id, source } of charts) if (source === 'mounted') registerMountedChart(id);
    return charts.sort((a, b) => a.importedAt - b.importedAt);
  };
  // A copied chart begins there, and earlier versions kept all of them there alone.
  const inDatabase = await openChartDatabase()
    .then((database) => database.getAll('metadata'))
    .catch((error) => {
      if (known.length === 0) throw error;
      return null; // on a full disk it can't be read: nothing is lost yet
    });
  if (!inDatabase) {
    return listed(known.map((chart) => (chart.source === 'mounted' ? chart : { ...chart, isUnread: true })));
  }
  const lost = known.filter(
    ({ id, source }) => source !== 'mounted' && !inDatabase.some((chart) => chart.id === id),
  );
  const isElsewhere = lost.length > 0 && (await desktopBridge()?.hasTemporaryProfile());
  addToLibrary(
    inDatabase.filter(({ id }) => !known.some((chart) => chart.id === id)),
    isElsewhere ? [] : lost,
  );
  const why = isElsewhere ? { isUnread: true as const } : { isLost: true as const };
  return listed(
    chartsInLibrary().map((chart) => (lost.some(({ id }) => id === chart.id) ? { ...chart, ...why } : chart)),
  );
}

export async function listMountedCharts() {
  const charts = await listCharts();
  return charts.flatMap(({ id, source, filePath }) =>
    source === 'mounted' && filePath ? [{ id, filePath }] : [],
  );
}

/** The tile's picture or lines; null where the chart has none, or can't be read. Rows count from the north. */
export async function getTile(chartId: string, z: number, x: number, y: number): Promise<Blob | null> {
  try {
    if (mountedCharts.has(chartId)) return await getMountedTile(chartId, z, x, y);
    const tile = await (await openChartDatabase()).get('tiles', tileKey(chartId, z, x, y));
    if (!tile) return null;
    return tile.data instanceof Blob ? tile.data : new Blob([tile.data], { type: tile.type });
  } catch {
    if (!mountedCharts.has(chartId)) tellUnread();
    return null;
  }
}

/** Where the host serves tiles, until it stops answering there. */
let endpoint: Promise<string> | undefined;

/** The same for a chart that the host reads, also when it isn't in the library. Fails when the host doesn't answer. */
export async function getMountedTile(chartId: string, z: number, x: number, y: number): Promise<Blob | null> {
  const host = desktopBridge()?.tileServer;
  if (!host) return null;
  // The file is at hand: a second copy would only take room, and outlive a chart that is replaced.
  const ask = async () => {
    endpoint ??= host.getEndpoint();
    return fetch(`${await endpoint}/tiles/${encodeURIComponent(chartId)}/${z}/${x}/${y}`, {
      cache: 'no-store',
    });
  };
  const answer = await ask().catch(() => {
    endpoint = undefined; // a server that was restarted may have another port
    return ask();
  });
  return answer.ok ? answer.blob() : null;
}

/**
 * A linked chart's file stays on the disk, unless the program has fetched it itself. Copied tiles go at the next start: until
 * then the chart can come back.
 */
export async function deleteChart(chartId: string): Promise<void> {
  const { filePath } = chartsInLibrary().find(({ id }) => id === chartId) ?? {};
  removeFromLibrary(chartId);
  if (mountedCharts.has(chartId)) {
    await unmount(chartId);
    if (filePath) await desktopBridge()?.chartPacks.remove(filePath);
  }
  await (await openChartDatabase()).delete('metadata', chartId);
  mountedCharts.delete(chartId);
}

/** Puts a deleted chart back as it was. Fails when its tiles are gone for good. */
export async function restoreChart(chart: MbtilesChartRecord): Promise<void> {
  const isThere =
    chart.source === 'mounted'
      ? await desktopBridge()?.chartPacks.bringBack(chart.filePath ?? '')
      : await hasTiles(chart.id);
  if (isThere === false) {
    throw new TextError(importFailure.gone, { name: chart.name });
  }
  addToLibrary([chart]);
  if (chart.source !== 'mounted') {
    await (await openChartDatabase()).put('metadata', chart);
    return;
  }
  registerMountedChart(chart.id);
  if (chart.filePath) await desktopBridge()?.tileServer.remountCharts([chart.filePath]);
}

/** A host that has forgotten the chart already is no reason to keep it. */
async function unmount(chartId: string) {
  await desktopBridge()
    ?.tileServer.unmountChart(chartId)
    .catch(() => {});
}
