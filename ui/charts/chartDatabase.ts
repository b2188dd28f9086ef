import type { DBSchema } from 'idb';
import { type MbtilesDescription, type TileAddress, tileAndParents } from '../../common/mbtiles';
import { objectDatabase } from '../../common/objectDatabase';

/** A chart of the sailor's library. */
export interface MbtilesChartRecord extends MbtilesDescription {
  id: string;
  /** 0 for a linked chart. */
  tileCount: number;
  /** In milliseconds. */
  importedAt: number;
  /** Size of the chart's file. */
  sizeBytes: number;
  /** "mounted" for a linked chart, which stays on the disk and is read by the host. Absent for a copied one. */
  source?: 'mounted';
  filePath?: string;
  /** The copied tiles no longer exist. Determined by `listCharts`, not stored. */
  isLost?: true;
  /** The copied tiles can't be read now, as on a full or read-only disk. Determined by `listCharts`, not stored. */
  isUnreadable?: true;
}

/** A tile of a copied chart. */
export interface MbtilesTileRecord {
  /** See `tileKey`. */
  key: string;
  chartId: string;
  /** Stored as bytes, which is seven times faster than blobs. Earlier versions stored blobs. */
  data: Uint8Array<ArrayBuffer> | Blob;
  /** The media type, if `data` holds bytes. */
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

/** Returns the database key of a tile. The row is counted from the north. */
export const tileKey = (chartId: string, zoom: number, column: number, row: number) =>
  `${chartId}/${zoom}/${column}/${row}`;

/** Returns the first possible key after all tiles of a chart: "0" follows "/" in ASCII. */
const afterTilesOf = (chartId: string) => `${chartId}0`;

/** The key range of a chart's tiles. */
const tilesOf = (chartId: string) => IDBKeyRange.bound(`${chartId}/`, afterTilesOf(chartId), false, true);

export async function hasTiles(chartId: string): Promise<boolean> {
  return (await (await openChartDatabase()).getKey('tiles', tilesOf(chartId))) !== undefined;
}

/**
 * Returns for each tile the highest zoom at which the chart has data for its area: the tile's own zoom, or up to `levels`
 * levels lower. Null where the chart has none.
 */
export async function closestZooms(
  chartId: string,
  tiles: readonly TileAddress[],
  levels: number,
): Promise<(number | null)[]> {
  const { store } = (await openChartDatabase()).transaction('tiles');
  const closest = async (tile: TileAddress) => {
    for (const { z, x, y } of tileAndParents(tile, levels))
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

/** Runs an import under a shared lock, which keeps `deleteLeftOvers` from deleting its tiles. Imports can run in parallel. */
export function duringImport<T>(work: () => Promise<T>): Promise<T> {
  // `navigator.locks` only exists in secure contexts.
  return navigator.locks ? navigator.locks.request(IMPORTS, { mode: 'shared' }, work) : work();
}

/** Deletes tiles without a chart: those of deleted charts, and of imports that were interrupted by closing the window. */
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
