import { readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { DatabaseSync } from '@photostructure/sqlite';
import { flippedRow } from '../../../common/mbtiles';
import type { StandIn } from '../standin';
import { drawMap, MAP_COLOURS, tileArea } from '../tiles';

// Stand-ins for NOAA's chart packs and their index.

const REGION = '03b';

/** An MBTiles chart of New York and its approaches, drawn from the built-in coastline. */
function pack(): Buffer {
  const path = join(tmpdir(), `ncds-${process.pid}.mbtiles`);
  rmSync(path, { force: true });
  const file = new DatabaseSync(path);
  file.exec('CREATE TABLE metadata (name TEXT, value TEXT)');
  file.exec('CREATE TABLE tiles (zoom_level INTEGER, tile_column INTEGER, tile_row INTEGER, tile_data BLOB)');
  const describe = file.prepare('INSERT INTO metadata VALUES (?, ?)');
  const facts = { name: `NCDS_${REGION}`, format: 'png', bounds: '-75,40,-72,41', minzoom: 6, maxzoom: 8 };
  for (const [name, value] of Object.entries(facts)) describe.run(name, String(value));
  const insert = file.prepare('INSERT INTO tiles VALUES (?, ?, ?, ?)');
  for (let z = 6; z <= 8; z++) {
    const columnOf = (lng: number) => Math.floor(((lng + 180) / 360) * 2 ** z);
    for (let x = columnOf(-75); x <= columnOf(-72); x++)
      // The rows around 40° to 41° N, as shares of the map's height.
      for (let y = Math.floor(0.37 * 2 ** z); y <= Math.floor(0.38 * 2 ** z); y++)
        insert.run(z, x, flippedRow(z, y), drawMap(tileArea(z, x, y), 256, 256, MAP_COLOURS.chart));
  }
  file.close();
  const bytes = readFileSync(path);
  rmSync(path);
  return bytes;
}

export const noaaPacks: StandIn = {
  answer: ({ path }) =>
    path.endsWith(`/ncds_${REGION}.mbtiles`)
      ? { type: 'application/octet-stream', body: pack() }
      : { status: 404, body: 'Not found' },
};

/** Finds the same pack at any position. */
export const noaaPackIndex: StandIn = {
  answer: () => ({ body: { features: [{ attributes: { OBJECTID: 7, REGION: REGION } }] } }),
};
