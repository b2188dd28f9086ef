/*
 * Checks the conversion in two ways: `heatwavesIn` gets grids made by hand, and `syncHeatwaves`
 * gets a generated netCDF file from a local publisher. The second test passes its own `convert`
 * function, which does the worker's job in the test's thread with a fixed `generatedAt`.
 */
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { DAY_MS, utcDate } from '../../../common/utcTime';
import { startPublisher } from '../../publisherForTests';
import { climateFiles, HEATWAVES } from './climateFiles';
import { readHeatwaveGrid } from './heatwaveFile';
import { heatwaveFile } from './heatwaveFileForTests';
import { heatwavesIn } from './heatwaves';
import { syncHeatwaves } from './syncHeatwaves';

/** A grid of quarter degrees with the given categories; null is land. */
function grid(categoryAt: (lat: number, lng: number) => number | null, isNorthUp = false) {
  const lats = Array.from({ length: 720 }, (_, i) => (i + 0.5) / 4 - 90);
  if (isNorthUp) lats.reverse();
  const lngs = Array.from({ length: 1440 }, (_, i) => (i + 0.5) / 4 - 180);
  const categories = lats.flatMap((lat) => lngs.map((lng) => categoryAt(lat, lng)));
  // If the mask were overlooked, the 3 on land would show: the cell that is half land would get
  // category 3 instead of 2.
  return {
    lats,
    lngs,
    categories: Int8Array.from(categories, (category) => category ?? 3), // ignored on land
    mask: Uint8Array.from(categories, (category) => (category === null ? 1 : 0)),
  };
}

test('a heatwave across 180° counts as one, and a cell has the highest category that half of its water reaches', () => {
  // Three cases: a block of 10 by 20 cells across 180°, a cell whose two water values are both 2,
  // and a cell where only one of four values is 3, which is less than half and so gives 0.
  const hot = (lat: number, lng: number) => {
    if (lat > 40 && lat < 45 && Math.abs(lng) > 175) return 5;
    if (lat > 0 && lat < 0.5 && lng > 0 && lng < 0.5) return lat < 0.25 ? 2 : null;
    return lat > 10 && lat < 10.5 && lng > 0 && lng < 0.25 && lat < 10.25 ? 3 : 0;
  };
  for (const isNorthUp of [false, true]) {
    const { cells, events } = heatwavesIn(grid(hot, isNorthUp), '2026-12-22', '');
    // The flood fill starts at 40.25°, -179.75° and numbers the cells west of 180° from -1 down to
    // -10, hence the western bound of 175°. Of equally near cells, the first one reached becomes
    // the centre.
    expect(events).toEqual([
      {
        id: 'mhw-0001',
        maxCategory: 4, // the highest: NOAA's category 5 counts as 4
        meanCategory: 4,
        cellCount: 200,
        bounds: { south: 40, north: 45, west: 175, east: -175 },
        centerLat: 42.25,
        centerLng: -179.75, // four cells are equally near to the centre
        approxAreaKm2: expect.closeTo(456_000, -4),
      },
    ]);
    expect(cells.filter(({ category }) => category !== 4)).toEqual([{ lat: 0.25, lng: 0.25, category: 2 }]);
  }
});

test('the newest day of NOAA’s heatwaves is downloaded, and only once', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'heatwaves-'));
  const publisher = await startPublisher();
  const daysAgo = (days: number) => utcDate(Date.now() - days * DAY_MS);
  // Three days back, so that the search has to pass two days without a file.
  const name = daysAgo(3).replaceAll('-', '');
  const path = `${name.slice(0, 4)}/noaa-crw_mhw_v1.0.1_category_${name}.nc`;
  publisher.files[path] = await heatwaveFile((lat) => lat < -60);
  const files = climateFiles(folder, join(folder, 'installed'));
  const sync = () =>
    syncHeatwaves(
      { url: publisher.url, files, signal: new AbortController().signal, onDownload() {} },
      async ({ from, to, date }) => {
        const heatwaves = heatwavesIn(await readHeatwaveGrid(from), date, '2026-12-24T00:00:00Z');
        await writeFile(to, JSON.stringify(heatwaves));
      },
    );
  await sync();
  expect((await files.meta(HEATWAVES))?.date).toBe(daysAgo(3));
  const { cells } = JSON.parse(await readFile(join(folder, HEATWAVES), 'utf8'));
  expect(cells.length).toBeGreaterThan(1000);
  // This run stops at the third day, whose date is now on board.
  await sync();
  expect(publisher.fetched).toEqual([path]);
  publisher.close();
  await rm(folder, { recursive: true });
});
