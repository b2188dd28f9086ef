import { existsSync, type Stats, statSync } from 'node:fs';
import { stat } from 'node:fs/promises';
import { basename } from 'node:path';
import { pathToFileURL } from 'node:url';
import { DatabaseSync } from '@photostructure/sqlite';
import { Fault } from '../../../common/fault';
import { flippedRow, type MbtilesDescription, readMbtilesMetadata } from '../../../common/mbtiles';

/** SQLite's cache for each chart. Small, because hundreds can be open, and the system caches their files anyway. */
const CACHE_KIB = 128;

/** Maximum size of a file without an index. SQLite reads all of such a file for each tile, which blocks the host. */
const MAX_BYTES_WITHOUT_INDEX = 20e6;

const FIND_TILE = 'SELECT tile_data FROM tiles WHERE zoom_level = ? AND tile_column = ? AND tile_row = ?';

/** An opened chart file. */
export interface MbtilesFile {
  description: MbtilesDescription;
  /** The tile as stored; null where the chart has none. Rows are counted from the north. */
  tile(zoom: number, column: number, row: number): Uint8Array | null;
  close(): void;
}

const stamp = ({ dev, ino, size, mtimeMs }: Stats) => [dev, ino, size, mtimeMs].join();

/** Identifies a file's current state: the stamp changes when the file is replaced or written to. Null when there is no file. */
export function fileStampSync(filePath: string): string | null {
  try {
    return stamp(statSync(filePath));
  } catch {
    return null;
  }
}

/** `fileStampSync` without blocking the host while a disk doesn't respond. */
export const fileStamp = (filePath: string) => stat(filePath).then(stamp, () => null);

/** The file's address for SQLite. On a network drive of Windows, SQLite accepts the computer's name only as part of the path. */
const sqliteAddress = (filePath: string) =>
  new URL(pathToFileURL(filePath).href.replace(/^file:\/\/(?=[^/])/, 'file:////'));

/** Opens a chart file. Throws, with the reason, when it isn't a usable chart. */
export function openMbtilesFile(filePath: string): MbtilesFile {
  const address = sqliteAddress(filePath);
  // `immutable` reads without locks, which some disks don't support. It isn't safe if there is a write-ahead log, because
  // another program then writes to the file.
  if (!existsSync(`${filePath}-wal`)) address.search = '?immutable=1';
  const database = new DatabaseSync(address, { readOnly: true });
  try {
    database.exec(`PRAGMA cache_size = -${CACHE_KIB}`);
    if (hasRecursion(database))
      throw new Fault([
        'its database contains an endless query',
        'sa base de données contient une requête sans fin',
      ]);
    if (statSync(filePath).size > MAX_BYTES_WITHOUT_INDEX && !hasIndex(database)) {
      throw new Fault([
        'its tiles have no index, so it is too slow to link; import it instead',
        'ses tuiles n’ont pas d’index : elle serait trop lente à lier. Importez-la plutôt',
      ]);
    }
    const find = database.prepare(FIND_TILE);
    find.get(0, 0, 0); // throws if the file is damaged: better noticed now than at sea
    return {
      description: readMbtilesMetadata(metadataOf(database), basename(filePath)),
      tile(zoom, column, row) {
        const tile = find.get(zoom, column, flippedRow(zoom, row)) as { tile_data?: unknown } | undefined;
        return tile?.tile_data instanceof Uint8Array ? tile.tile_data : null;
      },
      close: () => database.close(),
    };
  } catch (error) {
    database.close();
    throw error;
  }
}

/** Whether the chart has an index for its tiles. Throws when the file isn't a chart. */
export function isIndexed(filePath: string): boolean {
  const database = new DatabaseSync(filePath, { readOnly: true });
  try {
    return hasIndex(database);
  } finally {
    database.close();
  }
}

/** Whether the chart has an SQL view that can be recursive. A malicious one would block the host for ever. */
function hasRecursion(database: InstanceType<typeof DatabaseSync>): boolean {
  const views = database.prepare("SELECT sql FROM sqlite_schema WHERE type = 'view'").all();
  return views.some(({ sql }) => /\bwith\b/i.test(String(sql)));
}

function hasIndex(database: InstanceType<typeof DatabaseSync>): boolean {
  const steps = database.prepare(`EXPLAIN QUERY PLAN ${FIND_TILE}`).all(0, 0, 0) as { detail: string }[];
  return !steps.some(({ detail }) => /^SCAN|AUTOMATIC/.test(detail));
}

/** Empty when the file has no metadata: its tiles can still be shown. */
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
