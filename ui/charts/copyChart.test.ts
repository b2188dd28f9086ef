import 'fake-indexeddb/auto';
import initSqlJs from 'sql.js';
import { expect, test, vi } from 'vitest';
import { stubStorage } from '../core/store/storageForTests';
import { deleteLeftOvers, deleteTilesOf, openChartDatabase } from './chartDatabase';
import { copyChart, type MbtilesImportProgress } from './copyChart';
import {
  addMountedChart,
  deleteChart,
  getTile,
  listCharts,
  restoreChart,
  setUnreadableTileListener,
} from './MbtilesChartStore';

stubStorage();
const sql = await initSqlJs();

/** Creates an MBTiles file with its tiles in the southernmost row of zoom 13. */
function chartFile(tiles: number, metadata: Record<string, string> = {}) {
  const file = new sql.Database();
  file.run('CREATE TABLE metadata (name TEXT, value TEXT)');
  file.run('CREATE TABLE tiles (zoom_level INTEGER, tile_column INTEGER, tile_row INTEGER, tile_data BLOB)');
  for (const [name, value] of Object.entries(metadata)) {
    file.run('INSERT INTO metadata VALUES (?, ?)', [name, value]);
  }
  const insert = file.prepare('INSERT INTO tiles VALUES (13, ?, 0, ?)');
  for (let column = 0; column < tiles; column++) insert.run([column, Buffer.from(`tile ${column}`)]);
  insert.free();
  const bytes = file.export();
  file.close();
  return bytes;
}

const tileCount = async () => (await openChartDatabase()).count('tiles');

const emptyLibrary = async () => {
  const database = await openChartDatabase();
  await Promise.all([database.clear('tiles'), database.clear('metadata')]);
  stubStorage();
};

test('a chart is imported, listed, deleted and restored without affecting another', async () => {
  const progress: MbtilesImportProgress[] = [];
  const bytes = chartFile(4500, { name: 'Unnamed Map', format: 'jpeg', bounds: '-71.5, 41, -66.5, 45.5' });
  const sizeBytes = bytes.length;
  const bay = await copyChart(sql, { name: 'my_bay-v2.mbtiles', bytes }, 1000, (step) => progress.push(step));
  const coast = await copyChart(sql, { name: 'coast.mbtiles', bytes: chartFile(1) }, 2000);
  expect(bay).toMatchObject({ name: 'my bay v2', tileCount: 4500, importedAt: 1000, sizeBytes });
  expect(progress.map(({ phase, current }) => [phase, current])).toEqual([
    ['extracting', 0],
    ['storing', 2000],
    ['storing', 4000],
    ['storing', 4500],
  ]);
  expect(await listCharts()).toEqual([bay, coast]);
  const tile = await getTile(bay.id, 13, 4499, 8191); // row 0 of the file: tiles on the map are counted from the north
  expect([tile?.type, await tile?.text()]).toEqual(['image/jpeg', 'tile 4499']);

  await deleteChart(bay.id);
  expect(await listCharts()).toEqual([coast]);
  await restoreChart(bay);
  expect(await listCharts()).toEqual([bay, coast]);
  expect(await getTile(bay.id, 13, 0, 8191)).not.toBeNull();
  await deleteChart(bay.id);
  await deleteTilesOf(bay.id);
  await expect(restoreChart(bay)).rejects.toThrow('my bay v2');
  expect(await getTile(coast.id, 13, 0, 8191)).not.toBeNull();
  await emptyLibrary();
});

test('if the browser has lost its database, charts that are read from their own files remain, and copied ones are marked as lost until they are imported again', async () => {
  const copy = (now: number) => copyChart(sql, { name: 'bay.mbtiles', bytes: chartFile(3) }, now);
  const chart = { id: 'far', name: 'Far', filePath: '/far.mbtiles', format: 'png', minZoom: 1, maxZoom: 9 };
  const linked = await addMountedChart({ chart, sizeBytes: 5 });
  const copied = await copy(1);
  expect(await listCharts()).toEqual([copied, linked]);
  const database = await openChartDatabase();
  await Promise.all([database.clear('tiles'), database.clear('metadata')]);
  expect(await listCharts()).toEqual([{ ...copied, isLost: true }, linked]);
  // With a temporary browser profile, the copies are only out of reach.
  const bridgeWithTemporaryProfile = { isDesktop: true, hasTemporaryProfile: async () => true };
  vi.stubGlobal('desktopBridge', bridgeWithTemporaryProfile);
  expect(await listCharts()).toEqual([{ ...copied, isUnreadable: true }, linked]);
  vi.stubGlobal('desktopBridge', undefined);
  const again = await copy(2);
  expect(await listCharts()).toEqual([again, linked]);
  await deleteChart(linked.id);
  await emptyLibrary();
});

test('a tile that an earlier version stored as a blob can still be read', async () => {
  const data = new Blob(['old tile'], { type: 'image/png' });
  await (await openChartDatabase()).put('tiles', { key: 'old/3/4/2', chartId: 'old', data });
  const tile = await getTile('old', 3, 4, 2);
  expect([tile?.type, await tile?.text()]).toEqual(['image/png', 'old tile']);
  await emptyLibrary();
});

test.each([
  ['a text file', Buffer.from('Dear harbour master, '.repeat(100)), /not a database/],
  ['an empty file', new Uint8Array(), /no such table/],
  ['half a chart', chartFile(9000).slice(0, 200_000), /malformed/],
])('importing %s fails and leaves no tiles behind', async (_, bytes, reason) => {
  await expect(copyChart(sql, { name: 'a.mbtiles', bytes }, 0)).rejects.toThrow(reason);
  expect([await listCharts(), await tileCount()]).toEqual([[], 0]);
});

test('if the disk fills up during an import, its tiles are deleted', async () => {
  const { put } = IDBObjectStore.prototype;
  let room = 2500;
  const full = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(function (
    this: IDBObjectStore,
    ...args
  ) {
    if (room-- === 0) throw new DOMException('The disk is full', 'QuotaExceededError');
    return put.apply(this, args);
  });
  const copying = copyChart(sql, { name: 'a.mbtiles', bytes: chartFile(3000) }, 0);
  await expect(copying).rejects.toThrow('The disk is full');
  full.mockRestore();
  expect([await listCharts(), await tileCount()]).toEqual([[], 0]);
});

test('the tiles of an interrupted import are deleted at the next start', async () => {
  const { id } = await copyChart(sql, { name: 'kept.mbtiles', bytes: chartFile(3) }, 0);
  const cut = await copyChart(sql, { name: 'cut.mbtiles', bytes: chartFile(3) }, 1);
  await (await openChartDatabase()).delete('metadata', cut.id);
  const request = (_name: string, _options: object, work: (lock: object) => unknown) => work({});
  vi.stubGlobal('navigator', { locks: { request } });
  await deleteLeftOvers();
  expect(await tileCount()).toBe(3);
  expect(await getTile(id, 13, 2, 8191)).not.toBeNull();
});

test('if the database can’t be opened, as on a full disk, copied charts are marked as unreadable', async () => {
  const chart = await copyChart(sql, { name: 'bay.mbtiles', bytes: chartFile(3) }, 1);
  await listCharts();
  const unread = vi.fn();
  setUnreadableTileListener(unread);
  (await openChartDatabase()).close();
  expect(await getTile(chart.id, 13, 0, 8191)).toBeNull();
  expect(unread).toHaveBeenCalled();
  expect(await listCharts()).toContainEqual({ ...chart, isUnreadable: true });
});
