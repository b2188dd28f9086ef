import { execFile } from 'node:child_process';
import { mkdir, mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { delimiter, join, resolve } from 'node:path';
import { promisify } from 'node:util';
import { gunzipSync } from 'node:zlib';
import { VectorTile } from '@mapbox/vector-tile';
import { DatabaseSync } from '@photostructure/sqlite';
import { PbfReader } from 'pbf';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { RAD } from '../../../common/angles';
import { ENC_LAYER } from '../../../common/encClasses';
import type { ChartObjects } from '../../../common/encObjects';
import { flippedRow } from '../../../common/mbtiles';
import { box, writeCell } from './cellForTests';
import { gdalEnvironment } from './gdal';

let folder: string;
let objects: ChartObjects;

/**
 * A coast at a coarse scale, and in its middle a harbour at a fine one, with an island that the coarse cell lacks.
 *
 * S-57 classes: M_COVR is the area that a cell covers, DEPARE a depth area, LNDARE land, OBSTRN an obstruction, UWTROC a rock,
 * PILPNT a pile, BOYLAT a lateral buoy, RESARE a restricted area, CTNARE a caution area, MIPARE a military practice area and
 * TSSLPT a traffic lane. DRVAL1 is the least depth of an area, VALSOU that of a danger, and RESTRN lists restrictions.
 */
beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'converter-'));
  const cells = join(folder, 'bay');
  await mkdir(cells);
  // S-57 codes: RESTRN 1 and 7 prohibit anchoring and entry, COLOUR 1 is white and 3 red, LITCHR 1 is fixed and 2 flashing.
  await writeCell(join(cells, 'XX3COAST.000'), 180_000, [
    { s57: 'M_COVR', shape: box(0, 0, 1, 1), attributes: { CATCOV: 1 } },
    { s57: 'DEPARE', shape: box(0, 0, 1, 1), attributes: { DRVAL1: 20, DRVAL2: 50 } },
    { s57: 'WRECKS', shape: [0.52, 0.52], attributes: { VALSOU: 30 } },
    {
      s57: 'RESARE',
      shape: box(0.45, 0.1, 0.55, 0.9),
      attributes: { RESTRN: ['1', '7'], OBJNAM: 'Cable bay' },
    },
  ]);
  await writeCell(join(cells, 'XX5HARBR.000'), 12_000, [
    { s57: 'M_COVR', shape: box(0.4, 0.4, 0.6, 0.6), attributes: { CATCOV: 1 } },
    { s57: 'DEPARE', shape: box(0.4, 0.4, 0.6, 0.6), attributes: { DRVAL1: 2, DRVAL2: 10 } },
    { s57: 'LNDARE', shape: box(0.49, 0.49, 0.51, 0.51) },
    { s57: 'OBSTRN', shape: box(0.53, 0.53, 0.54, 0.54), attributes: { VALSOU: 1.5 } },
    { s57: 'UWTROC', shape: [0.58, 0.58], attributes: { VALSOU: 8.8, WATLEV: 3 } },
    { s57: 'BOYLAT', shape: [0.55, 0.5], attributes: { COLOUR: ['3'], CATLAM: 2, OBJNAM: 'No 2 <b>' } },
    { s57: 'LIGHTS', shape: [0.55, 0.5], attributes: { COLOUR: ['3'], LITCHR: 2, SIGPER: 4, VALNMR: 5 } },
    { s57: 'LIGHTS', shape: [0.55, 0.5], attributes: { COLOUR: ['1'], LITCHR: 1, SECTR1: 10, SECTR2: 20 } },
    { s57: 'CTNARE', shape: box(0.42, 0.42, 0.44, 0.44), attributes: { INFORM: 'Shoaling' } },
    { s57: 'MIPARE', shape: box(0.42, 0.56, 0.44, 0.58), attributes: { CATMPA: 4 } },
    { s57: 'TSSLPT', shape: box(0.46, 0.56, 0.48, 0.58), attributes: { RESTRN: ['1'] } },
    { s57: 'TSSLPT', shape: box(0.5, 0.56, 0.52, 0.58) },
    { s57: 'PILPNT', shape: [0.425, 0.425] },
  ]);
  await writeFile(join(cells, 'XX5TORN.000'), 'half a cell');
  const program = resolve('host/services/enc/encConverter.ts');
  await promisify(execFile)('node', ['tools/run.mjs', program, cells, '-o', folder]);
  objects = JSON.parse(await readFile(join(folder, 'bay.objects.json'), 'utf8'));
});
afterAll(() => rm(folder, { recursive: true }));

test('the conversion fails if GDAL lacks its own data, because the chart would be empty', async () => {
  const cell = join(folder, 'bay/XX5HARBR.000');
  const run = promisify(execFile)(
    'node',
    ['tools/run.mjs', resolve('host/services/enc/encConverter.ts'), cell, '-o', folder],
    {
      env: { ...process.env, GDAL_DATA: folder },
    },
  );
  await expect(run).rejects.toThrow('GDAL doesn’t find its own data');
  expect(await readdir(folder)).not.toContain('XX5HARBR.mbtiles');
});

test('GDAL and its data are found in the folders of its Windows installer', async () => {
  const root = await mkdtemp(join(folder, 'OSGeo4W-'));
  const data = join(root, 'apps/gdal/share/gdal');
  await Promise.all([data, join(root, 'bin')].map((path) => mkdir(path, { recursive: true })));
  await writeFile(join(root, 'bin/ogr2ogr.exe'), '');
  await writeFile(join(data, 's57objectclasses.csv'), '');
  const env = { OSGEO4W_ROOT: root, PATH: 'windows' };
  expect(gdalEnvironment(env, 'win32')).toMatchObject({
    GDAL_DATA: data,
    PATH: ['windows', join(root, 'bin')].join(delimiter),
  });
  expect(gdalEnvironment({ ...env, GDAL_DATA: 'own' }, 'win32').GDAL_DATA).toBe('own');
});

/**
 * The objects of the tile at a position, or of a less detailed tile if there is none: their classes, and whether they contain
 * the position.
 */
function tileAt(
  zoom: number,
  lon: number,
  lat: number,
): { s57: unknown; DRVAL1: unknown; type: number; isInside: boolean }[] {
  const chart = new DatabaseSync(join(folder, 'bay.mbtiles'), { readOnly: true });
  const x = (lon / 360 + 0.5) * 2 ** zoom;
  const y = (0.5 - Math.asinh(Math.tan(lat * RAD)) / (2 * Math.PI)) * 2 ** zoom;
  const row = chart
    .prepare('SELECT tile_data FROM tiles WHERE zoom_level = ? AND tile_column = ? AND tile_row = ?')
    .get(zoom, Math.floor(x), flippedRow(zoom, Math.floor(y))) as { tile_data: Uint8Array } | undefined;
  chart.close();
  if (!row) return tileAt(zoom - 1, lon, lat);
  const layer = new VectorTile(new PbfReader(gunzipSync(row.tile_data))).layers[ENC_LAYER];
  const features = Array.from({ length: layer?.length ?? 0 }, (_, i) => layer?.feature(i)).filter((f) => !!f);
  const px = (x % 1) * 4096;
  const py = (y % 1) * 4096;
  return features.map((feature) => {
    const rings = feature.type === 3 ? feature.loadGeometry() : [];
    const crossed = rings.flatMap((ring) =>
      ring.slice(1).filter((to, i) => {
        const from = ring[i] ?? to;
        return from.y > py !== to.y > py && px < from.x + ((py - from.y) / (to.y - from.y)) * (to.x - from.x);
      }),
    );
    const { _layer: s57, DRVAL1 } = feature.properties;
    return {
      s57,
      DRVAL1,
      type: feature.type,
      isInside: crossed.length % 2 === 1,
    };
  });
}

// A depth area (DEPARE) is given with its least depth in metres.
test.each([
  { zoom: 9, visibleAreas: ['DEPARE 20'], why: 'its cell is too detailed' },
  { zoom: 12, visibleAreas: ['DEPARE 2', 'LNDARE'], why: 'its cell has the right scale' },
  { zoom: 16, visibleAreas: ['DEPARE 2', 'LNDARE'], why: 'there is no more detailed cell' },
])('at zoom $zoom a harbour shows $visibleAreas, because $why', ({ zoom, visibleAreas }) => {
  const areas = tileAt(zoom, 0.5, 0.5).filter(({ s57, isInside }) => isInside && s57 !== 'RESARE');
  expect(areas.map(({ s57, DRVAL1 = '' }) => `${s57} ${DRVAL1}`.trim()).sort()).toEqual(visibleAreas);
});

test('uniform water has no tiles at deeper zooms', () => {
  const chart = new DatabaseSync(join(folder, 'bay.mbtiles'), { readOnly: true });
  const { n } = chart.prepare('SELECT COUNT(*) AS n FROM tiles').get() as { n: number };
  chart.close();
  expect(n).toBeLessThan(8000); // the coast alone has 33,000 at zoom 16
  expect(tileAt(16, 0.2, 0.8)).toMatchObject([{ s57: 'DEPARE', DRVAL1: 20, isInside: true }]);
});

test('an unreadable cell is left out of the chart and listed in its metadata', () => {
  const chart = new DatabaseSync(join(folder, 'bay.mbtiles'), { readOnly: true });
  const unread = chart.prepare("SELECT value FROM metadata WHERE name = 'unread'").get();
  chart.close();
  expect(unread).toEqual({ value: 'XX5TORN' });
});

// The types of shapes in vector tiles: 1 is a point, 2 a line, 3 an area.
test('a danger that is charted as an area is drawn as that area and as a symbol', () => {
  const typesAt = (lon: number, lat: number, danger: string) =>
    tileAt(14, lon, lat)
      .filter(({ s57 }) => s57 === danger)
      .map(({ type }) => type)
      .sort();
  expect(typesAt(0.535, 0.535, 'OBSTRN')).toEqual([1, 3]);
  expect(typesAt(0.43, 0.43, 'CTNARE')).toEqual([1, 3]);
  expect(typesAt(0.425, 0.425, 'PILPNT')).toEqual([1]);
});

test('a regulated area has a line at its limit, but none where a more detailed cell cuts it', () => {
  const partsAt = (lon: number, lat: number) =>
    tileAt(14, lon, lat)
      .filter(({ s57 }) => s57 === 'RESARE')
      .map(({ type }) => type)
      .sort();
  expect(partsAt(0.45, 0.3)).toEqual([2, 3]);
  expect(partsAt(0.5, 0.399)).toEqual([3]);
});

test('marks, dangers and rules come from the most detailed cell there, marks with their light and rules in two languages', () => {
  expect(objects.cells).toMatchObject([{ name: 'XX3COAST', agency: 'XX' }, { name: 'XX5HARBR' }]);
  expect(objects.seamarks).toMatchObject([
    {
      id: 'XX000001200500001', // agency, number (FIDN) and subdivision (FIDS) of the object
      type: 'buoy_lateral',
      name: 'No 2 <b>',
      catlam: 2,
      colour: '3',
      light: { litchr: 2, colour: '3', sigper: 4, valnmr: 5 },
    },
    { type: 'light', litchr: 1, colour: '1', sectr1: 10, sectr2: 20 },
  ]);
  expect(objects.wrecks).toMatchObject([
    { type: 'obstruction', depth: 1.5 },
    { type: 'rock', depth: 8.8 },
  ]);
  const restricted = objects.regulatedAreas.filter(({ s57 }) => s57 === 'RESARE');
  // The harbour's cell lies across the coast's restricted area and cuts it in two.
  expect(restricted.map(({ id }) => id)).toEqual(['XX000018000300001', 'XX000018000300001-2']);
  const otherAreas = objects.regulatedAreas.filter(({ s57 }) => s57 !== 'RESARE');
  // Only one of the two traffic lanes (TSSLPT) has restrictions.
  expect(otherAreas.map(({ s57 }) => s57).sort()).toEqual(['CTNARE', 'MIPARE', 'TSSLPT']);
  expect(restricted[0]).toMatchObject({
    name: 'Cable bay',
    restrictions: [
      ['anchoring prohibited', 'mouillage interdit'],
      ['entry prohibited', 'entrée interdite'],
    ],
  });
});
