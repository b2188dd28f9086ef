import { rmSync } from 'node:fs';
import { DatabaseSync } from '@photostructure/sqlite';
import { flippedRow } from '../../../common/mbtiles';
import { type ChartTile, DEEPEST_ZOOM, LOWEST_ZOOM } from './chartTiles';
import type { Box } from './shapes';

/** Marks charts whose objects have every area with a rule. Earlier ones lack some. */
export const ALL_RULES = 'all';

export interface ChartDescription {
  name: string;
  bounds: Box;
  /** What to show of it first. */
  view: Box;
  cells: readonly { name: string; date: string }[];
  /** Names of cells that are missing in the chart, because they could not be read. */
  unread: readonly string[];
}

/** Writes an MBTiles file of vector tiles. */
export function writeChart(
  path: string,
  { name, bounds, view, cells, unread }: ChartDescription,
  tiles: Iterable<ChartTile>,
): void {
  rmSync(path, { force: true });
  const file = new DatabaseSync(path);
  try {
    file.exec('PRAGMA journal_mode = OFF; BEGIN');
    file.exec('CREATE TABLE metadata (name TEXT, value TEXT)');
    file.exec(
      'CREATE TABLE tiles (zoom_level INTEGER, tile_column INTEGER, tile_row INTEGER, tile_data BLOB)',
    );
    const describe = file.prepare('INSERT INTO metadata VALUES (?, ?)');
    const description = {
      name,
      format: 'pbf',
      bounds: bounds.join(),
      view: view.join(),
      minzoom: LOWEST_ZOOM,
      maxzoom: DEEPEST_ZOOM,
      cells: cells.map((cell) => `${cell.name} ${cell.date}`).join(),
      unread: unread.join(),
      rules: ALL_RULES,
    };
    for (const [key, value] of Object.entries(description)) describe.run(key, String(value));
    const insert = file.prepare('INSERT INTO tiles VALUES (?, ?, ?, ?)');
    for (const { z, x, y, data } of tiles) insert.run(z, x, flippedRow(z, y), data);
    file.exec('CREATE UNIQUE INDEX tile_place ON tiles (zoom_level, tile_column, tile_row); COMMIT');
  } finally {
    file.close();
  }
}
