import { existsSync, type Stats, statSync } from 'node:fs';
import { stat } from 'node:fs/promises';
import { basename } from 'node:path';
import { pathToFileURL } from 'node:url';
import { DatabaseSync } from '@photostructure/sqlite';
import { flippedRow, type MbtilesDescription, readMbtilesMetadata } from '../../../common/mbtiles';

/** For each chart, in KiB: hundreds are open at once, and the system keeps what was read lately. */
const CACHE_KIB = 128;

/** Without an index every tile means reading the whole file, and everything else in the host waits meanwhile. */
const LARGEST_UNSORTED_BYTES = 20e6;

const FIND_TILE = 'SELECT tile_data FROM tiles WHERE zoom_level = ? AND tile_column = ? AND tile_row = ?';

/** An opened chart file. */
export interface MbtilesFile {
  description: MbtilesDescription;
  /** The tile as stored; null where the chart has none. Rows are counted from the north. */
  tile(zoom: number, column: number, row: number): Uint8Array | null;
  close(): void;
}

const stamp = ({ dev, ino, size, mtimeMs }: Stats) => [dev, ino, size, mtimeMs].join();

/** Changes when the file is replaced or written to; null when there is none. */
export function fileStamp(filePath: string): string | null {
  try {
    return stamp(statSync(filePath));
  } catch {
    return null;
  }
}

/** The same without blocking the host while a disk doesn't answer. */
export const fileStampSoon = (filePath: string) => stat(filePath).then(stamp, () => null);

/** On Windows a network drive's path begins with a computer's name, which SQLite takes only as a part of the path. */
const sqliteAddress = (filePath: string) =>
  new URL(pathToFileURL(filePath).href.replace(/^file:\/\/(?=[^/])/, 'file:////'));

/** Throws, with the reason, when the file is no chart. */
export function openMbtilesFile(filePath: string): MbtilesFile {
  const address = sqliteAddress(filePath);
  // Some disks don't support locks, and a file that nobody writes needs none. A log beside it means that somebody does.
  if (!existsSync(`${filePath}-wal`)) address.search = '?immutable=1';
  const database = new DatabaseSync(address, { readOnly: true });
  try {
    database.exec(`PRAGMA cache_size = -${CACHE_KIB}`);
    if (hasRecursion(database)) throw new Error('it holds a query without an end');
    if (statSync(filePath).size > LARGEST_UNSORTED_BYTES && !hasIndex(database)) {
      throw new Error('its tiles have no index, so it is too slow to link; import it instead');
    }
    const find = database.prepare(FIND_TILE);
    find.get(0, 0, 0); // so that a damaged file is refused now, not at sea
    return {
      description: readMbtilesMetadata(metadataOf(database), basename(filePath)),
      tile(zoom, column, row) {
        const found = find.get(zoom, column, flippedRow(zoom, row)) as { tile_data?: unknown } | undefined;
        return found?.tile_data instanceof Uint8Array ? found.tile_data : null;
      },
      close: () => database.close(),
    };
  } catch (error) {
    database.close();
    throw error;
  }
}

/** Whether single tiles can be found in it without reading the whole file. Throws when it is no chart. */
export function isSorted(filePath: string): boolean {
  const database = new DatabaseSync(filePath, { readOnly: true });
  try {
    return hasIndex(database);
  } finally {
    database.close();
  }
}

/** Tiles often come from a view. One that refers to itself can keep the whole host busy for ever. */
function hasRecursion(database: InstanceType<typeof DatabaseSync>): boolean {
  const views = database.prepare("SELECT sql FROM sqlite_schema WHERE type = 'view'").all();
  return views.some(({ sql }) => /\bwith\b/i.test(String(sql)));
}

function hasIndex(database: InstanceType<typeof DatabaseSync>): boolean {
  const steps = database.prepare(`EXPLAIN QUERY PLAN ${FIND_TILE}`).all(0, 0, 0) as { detail: string }[];
  return !steps.some(({ detail }) => /^SCAN|AUTOMATIC/.test(detail));
}

/** Empty when the file has no such table: its tiles can be shown all the same. */
function metadataOf(database: InstanceType<typeof DatabaseSync>): [string, unknown][] {
  try {
    const rows = database.prepare('SELECT name, value FROM metadata').all() as {
      name: string;
      value: unknown;
    }[];
    return rows.map(({ name, value }) => [name, value]);
  } catch {
    return [];
  }
}
