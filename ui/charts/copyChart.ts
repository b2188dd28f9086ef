import type { Database, SqlJsStatic } from 'sql.js';
import { flippedRow, readMbtilesMetadata } from '../../common/mbtiles';
import {
  deleteTilesOf,
  type MbtilesChartRecord,
  type MbtilesTileRecord,
  openChartDatabase,
  tileKey,
} from './chartDatabase';

/** The progress of an import. `current` and `total` count bytes while the file is read, then tiles. */
export interface MbtilesImportProgress {
  phase: 'reading' | 'extracting' | 'storing';
  current: number;
  total: number;
}

type Report = (progress: MbtilesImportProgress) => void;

/** Tiles per database transaction. */
const BATCH_SIZE = 2000;

const MEDIA_TYPES: Record<string, string> = {
  png: 'image/png',
  webp: 'image/webp',
  pbf: 'application/x-protobuf',
};

function newChartId(nowMs: number): string {
  return `mbtiles-${nowMs}-${Math.random().toString(36).slice(2, 8)}`;
}

/** Copies an MBTiles file into IndexedDB. If that fails, the tiles written so far are deleted. */
export async function copyChart(
  sql: SqlJsStatic,
  file: { name: string; bytes: Uint8Array },
  nowMs: number,
  report: Report = () => {},
): Promise<MbtilesChartRecord> {
  const database = new sql.Database(withoutCopy(file.bytes));
  const id = newChartId(nowMs);
  try {
    const [rows] = database.exec('SELECT name, value FROM metadata');
    const [count] = database.exec('SELECT COUNT(*) FROM tiles');
    const chart: MbtilesChartRecord = {
      id,
      ...readMbtilesMetadata((rows?.values ?? []) as [string, unknown][], file.name),
      tileCount: Number(count?.values[0]?.[0] ?? 0),
      importedAt: nowMs,
      sizeBytes: file.bytes.length,
    };
    await storeTiles(database, chart, report);
    await (await openChartDatabase()).put('metadata', chart);
    return chart;
  } catch (error) {
    await deleteTilesOf(id).catch(() => {}); // `deleteLeftOvers` tries again at the next start
    throw error;
  } finally {
    database.close();
  }
}

/** Keeps sql.js from copying the bytes with `slice`, which would double the memory that an import needs. */
const withoutCopy = (bytes: Uint8Array) => Object.assign(bytes, { slice: () => bytes });

async function storeTiles(database: Database, chart: MbtilesChartRecord, report: Report) {
  const { id: chartId, tileCount: total } = chart;
  const type = MEDIA_TYPES[chart.format] ?? 'image/jpeg';
  report({ phase: 'extracting', current: 0, total });
  const rows = database.prepare('SELECT zoom_level, tile_column, tile_row, tile_data FROM tiles');
  let current = 0;
  let batch: MbtilesTileRecord[] = [];
  const store = async () => {
    await putTiles(batch);
    current += batch.length;
    batch = [];
    report({ phase: 'storing', current, total });
  };
  while (rows.step()) {
    const [zoom, column, row, bytes] = rows.get();
    if (!(bytes instanceof Uint8Array)) continue;
    const key = tileKey(chartId, Number(zoom), Number(column), flippedRow(Number(zoom), Number(row)));
    batch.push({ key, chartId, data: bytes as Uint8Array<ArrayBuffer>, type });
    if (batch.length === BATCH_SIZE) await store();
  }
  if (batch.length > 0) await store();
}

async function putTiles(tiles: readonly MbtilesTileRecord[]) {
  const write = (await openChartDatabase()).transaction('tiles', 'readwrite');
  await Promise.all([...tiles.map((tile) => write.store.put(tile)), write.done]);
}
