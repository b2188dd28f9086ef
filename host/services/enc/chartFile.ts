import { rmSync } from 'node:fs';
import { DatabaseSync } from '@photostructure/sqlite';
import { flippedRow } from '../../../common/mbtiles';
import { type ChartTile, DEEPEST_ZOOM, LOWEST_ZOOM } from './chartTiles';
import type { Box } from './shapes';

/**
 * Value of the metadata field "rules" in charts that contain all regulated areas. Those of earlier program versions lack some.
 */
export const ALL_RULES = 'all';

export interface ChartDescription {
  name: string;
  bounds: Box;
  /** The part to show first. */
  view: Box;
  cells: readonly { name: string; date: string }[];
  /** Names of cells that the chart lacks because they could not be read. */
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
    const insertMetadata = file.prepare('INSERT INTO metadata VALUES (?, ?)');
    const metadata = {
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
    for (const [key, value] of Object.entries(metadata)) insertMetadata.run(key, String(value));
    const insertTile = file.prepare('INSERT INTO tiles VALUES (?, ?, ?, ?)');
    for (const { z, x, y, data } of tiles) insertTile.run(z, x, flippedRow(z, y), data);
    file.exec('CREATE UNIQUE INDEX tile_place ON tiles (zoom_level, tile_column, tile_row); COMMIT');
  } finally {
    file.close();
  }
}
