import type { DBSchema } from 'idb';
import { type MbtilesDescription, type TileAddress, tilesAround } from '../../common/mbtiles';
import { objectDatabase } from '../../common/objectDatabase';

/** A chart of the sailor's library. */
export interface MbtilesChartRecord extends MbtilesDescription {
  id: string;
  /** 0 for a linked chart. */
  tileCount: number;
  importedAt: number;
  /** Of the chart's file. */
  sizeBytes: number;
  /** A linked chart stays where it is, and the host reads it there. */
  source?: 'mounted';
  filePath?: string;
  /** Its copied tiles are gone. Found out at each listing, not kept. */
  isLost?: true;
  /** Its copied tiles can't be read now, as on a full or read-only disk. Found out at each listing, not kept. */
  isUnread?: true;
}

export interface MbtilesTileRecord {
  /** Chart, zoom, column, and row from the north. */
  key: string;
  chartId: string;
  /** As bytes, which a browser stores seven times faster than blobs. Charts of earlier versions are kept in blobs. */
  data: Uint8Array<ArrayBuffer> | Blob;
  /** The media type of bytes. */
  type?: string;
}

interface ChartSchema extends DBSchema {
  tiles: { key: string; value: MbtilesTileRecord; indexes: { chartId: string } };
  metadata: { key: string; value: MbtilesChartRecord };
}

export const openChartDatabase = objectDatabase<ChartSchema>('brivanta-mbtiles', (db) => {
  db.createObjectStore('tiles', { keyPath: 'key' }).createIndex('chartId', 'chartId');
  db.createObjectStore('metadata', { keyPath: 'id' });
});

export const tileKey = (chartId: string, zoom: number, column: number, row: number) =>
  `${chartId}/${zoom}/${column}/${row}`;

/** Comes right after the last tile of a chart: "0" follows "/". */
const afterTilesOf = (chartId: string) => `${chartId}0`;

const tilesOf = (chartId: string) => IDBKeyRange.bound(`${chartId}/`, afterTilesOf(chartId), false, true);

export async function hasTiles(chartId: string): Promise<boolean> {
  return (await (await openChartDatabase()).getKey('tiles', tilesOf(chartId))) !== undefined;
}

/** For each tile the zoom of the closest one that the chart has there, at most so many levels farther out. */
export async function closestZooms(
  chartId: string,
  tiles: readonly TileAddress[],
  levels: number,
): Promise<(number | null)[]> {
  const { store } = (await openChartDatabase()).transaction('tiles');
  const closest = async (tile: TileAddress) => {
    for (const { z, x, y } of tilesAround(tile, levels))
      if (await store.getKey(tileKey(chartId, z, x, y))) return z;
    return null;
  };
  return Promise.all(tiles.map(closest));
}

export async function deleteTilesOf(chartId: string): Promise<void> {
  const write = (await openChartDatabase()).transaction('tiles', 'readwrite');
  await Promise.all([write.store.delete(tilesOf(chartId)), write.done]);
}

const IMPORTS = 'brivanta-mbtiles-import';

/** Imports go side by side; what they have written so far is safe from `deleteLeftOvers`. */
export function duringImport<T>(work: () => Promise<T>): Promise<T> {
  // Only pages from a secure address have locks.
  return navigator.locks ? navigator.locks.request(IMPORTS, { mode: 'shared' }, work) : work();
}

/** Removes the tiles of imports that ended with their window, and so never became a chart. */
export async function deleteLeftOvers(): Promise<void> {
  await navigator.locks?.request(IMPORTS, { ifAvailable: true }, async (lock) => {
    if (!lock) return;
    const db = await openChartDatabase();
    const charts = new Set(await db.getAllKeys('metadata'));
    let first = await db.getKey('tiles', IDBKeyRange.lowerBound(''));
    while (first !== undefined) {
      const chartId = first.slice(0, first.indexOf('/'));
      if (!charts.has(chartId)) await deleteTilesOf(chartId);
      first = await db.getKey('tiles', IDBKeyRange.lowerBound(afterTilesOf(chartId)));
    }
  });
}
