/*
 * Tests the tile server from outside: real SQLite files are written to a temporary folder and
 * linked, and their tiles are requested over HTTP. `beforeEach` provides a running server whose
 * settings lie in the same folder. Some tests put a second manager in `server` to play a restart
 * of the program; it gets the same settings, so the links must come back. Such a test must stop
 * the first manager itself, because `afterEach` stops only the one that `server` holds at the end.
 */
import { mkdir, mkdtemp, readFile, rename, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { gzipSync } from 'node:zlib';
import { DatabaseSync } from '@photostructure/sqlite';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { NO_TILE } from '../../../common/mbtiles';
import { startLoopbackServer } from '../../loopbackServer';
import { type DesktopSettings, openSettings } from '../../store';
import { linkChartsIn } from './chartFolder';
import { TileServerManager } from './tileServerManager';

const ORIGIN = 'http://brivanta.localhost:8046';

let folder: string;
let settings: DesktopSettings;
let server: TileServerManager;

/**
 * Port 0 lets the system choose a free port, so the address is known only after the start.
 */
const newServer = () => new TileServerManager({ port: 0, pageOrigin: ORIGIN, settings });

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  folder = await mkdtemp(join(tmpdir(), 'charts-'));
  settings = await openSettings(folder);
  server = newServer();
  await server.start();
});
afterEach(async () => {
  await server.stop();
  await rm(folder, { recursive: true, maxRetries: 5 }); // the settings may still be written
});

/** A chart with one tile at zoom 3, column 4, row 2 from the north. */
async function writeChart(
  path: string,
  metadata: Record<string, string> = {},
  tile: Uint8Array = Buffer.from('tile'),
) {
  const file = join(folder, path);
  // Creates the parent folder, so that a test can pass a path such as `north/chart.mbtiles`.
  await mkdir(join(file, '..'), { recursive: true });
  const chart = new DatabaseSync(file);
  chart.exec('CREATE TABLE metadata (name TEXT, value TEXT)');
  chart.exec(
    'CREATE TABLE tiles (zoom_level INTEGER, tile_column INTEGER, tile_row INTEGER, tile_data BLOB)',
  );
  for (const [name, value] of Object.entries(metadata)) {
    chart.prepare('INSERT INTO metadata VALUES (?, ?)').run(name, value);
  }
  // MBTiles counts rows from the south. Zoom 3 has 8 rows, so row 2 from the north is stored as 7
  // - 2 = 5.
  chart.prepare('INSERT INTO tiles VALUES (3, 4, 5, ?)').run(tile);
  chart.close();
  return file;
}

/**
 * Asks for the address at each call, because a test may have replaced or restarted the server.
 * Latin-1 turns each byte into one character, so image data can be read as text too.
 */
async function tile(address: string) {
  const response = await fetch(`${server.getEndpoint()}/tiles/${address}`, { headers: { Origin: ORIGIN } });
  return {
    status: response.status,
    type: response.headers.get('content-type'),
    cacheControl: response.headers.get('cache-control'),
    isMissing: response.headers.has(NO_TILE),
    text: Buffer.from(await response.arrayBuffer()).toString('latin1'),
  };
}

test('a linked chart is served, also after a restart, until it is unlinked', async () => {
  // The name says nothing and the bounds lack a number, so both are ignored.
  const path = await writeChart('Bay 12.mbtiles', { name: 'Unnamed Map', format: 'jpg', bounds: '-5,43,-1' });
  // Without a usable name the chart is called after its file. The zooms are 0 to 18 although the
  // only tile is at zoom 3, because the metadata gives none. `toEqual` would also fail if the
  // incomplete bounds were passed on.
  expect(server.mountChart(path)).toEqual({
    id: 'Bay 12',
    filePath: path,
    name: 'Bay 12',
    format: 'jpg',
    minZoom: 0,
    maxZoom: 18,
  });
  await server.restart();
  expect(server.getStatus()).toMatchObject({ state: 'running', chartCount: 1 });
  await server.stop();
  server = newServer();
  await server.start();
  expect(await tile('Bay%2012/3/4/2')).toMatchObject({
    type: 'image/jpeg',
    text: 'tile',
    isMissing: false,
  });
  // An empty image: the chart has no tile there.
  expect(await tile('Bay%2012/3/4/3')).toMatchObject({
    type: 'image/png',
    cacheControl: 'public, max-age=3600',
    isMissing: true,
  });
  // An address without a row is an error, unlike a tile that the chart lacks.
  expect((await tile('Bay%2012/3/4')).status).toBe(404);
  server.unmountChart('Bay 12');
  // An unlinked chart gives an empty image too, but one that the browser may not keep: otherwise
  // it could still hide the chart after that is linked again.
  expect(await tile('Bay%2012/3/4/2')).toMatchObject({ type: 'image/png', cacheControl: 'no-store' });
});

test('with its port in use the server takes another, and `whenServing` gives that address', async () => {
  const portHolder = await startLoopbackServer(0, {});
  await server.stop();
  server = new TileServerManager({ port: portHolder.port, pageOrigin: ORIGIN, settings });
  // Requested before the start, so the promise has to wait for the address.
  const endpoint = server.whenServing();
  await server.start();
  expect(await endpoint).toBe(server.getEndpoint());
  expect((await fetch(`${await endpoint}/health`)).status).toBe(200);
  await server.stop();
  // After a stop the promise must fail, or a caller would wait for an address that doesn't come.
  await expect(server.whenServing()).rejects.toThrow('Tile server stopped');
  await portHolder.close();
});

test('compressed vector tiles are sent with their content encoding, others without', async () => {
  server.mountChart(await writeChart('packed.mbtiles', { format: 'pbf' }, gzipSync('lines')));
  server.mountChart(await writeChart('bare.mbtiles', { format: 'pbf' }, Buffer.from('lines')));
  // `fetch` unpacks the body only if the answer names its encoding, so the plain text proves that
  // the header was sent.
  expect(await tile('packed/3/4/2')).toMatchObject({ type: 'application/x-protobuf', text: 'lines' });
  // With a false gzip header, `fetch` would fail to unpack this body.
  expect(await tile('bare/3/4/2')).toMatchObject({ text: 'lines' });
});

test('a scan links all charts below a folder, and lists the files that aren’t charts', async () => {
  await writeChart('north/chart.mbtiles');
  await writeChart('south/chart.MBTILES');
  await writeFile(join(folder, 'letter.mbtiles'), 'Dear harbour master');
  const { charts, refused, scanned } = await linkChartsIn(folder, server);
  // The letter counts as well, because the scan chooses files by their extension, in capitals or
  // not.
  expect(scanned).toBe(3);
  // Both files are called `chart`, so the second id needs a suffix to stay unique.
  expect(charts.map(({ chart }) => chart.id)).toEqual([
    'chart',
    expect.stringMatching(/^chart [0-9a-f]{8}$/),
  ]);
  expect(refused).toMatchObject([
    {
      filePath: join(folder, 'letter.mbtiles'),
      reason: [expect.stringMatching(/not a database/), expect.any(String)],
    },
  ]);
  // A file that is already linked must keep its id instead of getting another suffix.
  const again = await linkChartsIn(folder, server);
  expect(again.charts.map(({ chart }) => chart.id)).toEqual(charts.map(({ chart }) => chart.id));
});

test('a large chart is refused without an index, and accepted with one', async () => {
  // The tile alone has 21 MB, just above the limit of 20 MB for a file without an index.
  const path = await writeChart('large.mbtiles', {}, Buffer.alloc(21e6));
  expect(server.tryMount(path).reason?.[0]).toMatch(/no index/);
  const chart = new DatabaseSync(path);
  chart.exec('ALTER TABLE tiles RENAME TO map');
  chart.exec('CREATE UNIQUE INDEX place ON map (zoom_level, tile_column, tile_row)');
  // `tiles` is now a view and the index belongs to `map`. The chart is still accepted, because
  // `hasIndex` asks SQLite how it would run the query instead of looking for an index on `tiles`.
  chart.exec('CREATE VIEW tiles AS SELECT * FROM map');
  chart.close();
  expect(server.tryMount(path).chart?.id).toBe('large');
});

test('a chart with a recursive view is refused', async () => {
  const path = await writeChart('forged.mbtiles');
  const chart = new DatabaseSync(path);
  chart.exec('DROP TABLE metadata');
  // The view counts upwards from 1 and looks for a number below 0, so reading it would not end.
  // The chart must therefore be refused before its metadata is read.
  chart.exec(
    'CREATE VIEW metadata AS WITH c (n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM c) SELECT n AS name, n AS value FROM c WHERE n < 0',
  );
  chart.close();
  expect(server.tryMount(path).reason?.[0]).toMatch(/endless query/);
});

test('a chart on an unplugged disk stays linked', async () => {
  const path = await writeChart('disk/away.mbtiles');
  server.mountChart(path);
  await server.stop();
  await rm(path);
  await server.start();
  // The result is null while the file is away, and the chart has its id again once the file is
  // back.
  expect(await server.remountCharts([path])).toEqual([null]);
  await writeChart('disk/away.mbtiles');
  expect(await server.remountCharts([path])).toMatchObject([{ chart: { id: 'away' } }]);
});

/** Windows can't delete an open chart. */
test.skipIf(process.env.LIKE_WINDOWS)(
  'a linked chart disappears and returns with its file, and a replaced file is reopened',
  async () => {
    vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
    // An interval that was set in `beforeEach` would still be a real one, so the server has to
    // start again under the fake timers.
    await server.restart();
    const path = await writeChart('bay.mbtiles', {}, Buffer.from('old'));
    server.mountChart(path);
    const expectMounted = (mounted: boolean) =>
      vi.waitFor(() => {
        // The list is read before the time moves on. A failed try thus brings on the next check of
        // the files, and a later try sees its outcome. Reading first also leaves a chance to see
        // the short time in which a replaced chart is gone.
        const { length } = server.getMountedCharts();
        vi.advanceTimersByTime(5000);
        expect(length).toBe(mounted ? 1 : 0);
      });
    await rm(path);
    await expectMounted(false);
    await writeChart('bay.mbtiles', {}, Buffer.from('new'));
    await expectMounted(true);
    expect((await tile('bay/3/4/2')).text).toBe('new');
    await rm(path);
    // No fake time passes between deletion and writing, so the server finds another file at the
    // same path. The chart is expected to leave the list first and then to return with the new
    // tile.
    await writeChart('bay.mbtiles', {}, Buffer.from('newest'));
    await expectMounted(false);
    await expectMounted(true);
    expect((await tile('bay/3/4/2')).text).toBe('newest');
    vi.useRealTimers();
  },
);

test('the intact tiles of a damaged chart are served, and the chart is marked as damaged', async () => {
  const path = join(folder, 'worn.mbtiles');
  const chart = new DatabaseSync(path);
  chart.exec('CREATE TABLE tiles (zoom_level, tile_column, tile_row, tile_data)');
  chart.exec('CREATE UNIQUE INDEX place ON tiles (zoom_level, tile_column, tile_row)');
  const insert = chart.prepare('INSERT INTO tiles VALUES (6, ?, 0, ?)');
  // Stored row 0 is the southernmost of the 64 rows at zoom 6, hence row 63 in the requests below.
  // The 40 tiles take about 120 kB in the order of their columns.
  for (let column = 0; column < 40; column++) insert.run(column, Buffer.alloc(3000, 'tile'));
  chart.close();
  const bytes = await readFile(path);
  // Overwrites the second half of the file. Column 0 lies before it and column 39 within it.
  await writeFile(path, bytes.fill(0xff, bytes.length / 2));
  server.mountChart(path);
  expect((await tile('worn/6/0/63')).text).toMatch(/^tile/);
  // Reading an intact tile doesn't reveal the damage, so there is no mark yet.
  expect(server.getMountedCharts()[0]?.damaged).toBeUndefined();
  expect(await tile('worn/6/39/63')).toMatchObject({
    status: 200,
    type: 'image/png',
    cacheControl: 'no-store',
  });
  // The mark may be set later than the answer is sent, hence the wait.
  await vi.waitFor(() => expect(server.getMountedCharts()[0]?.damaged).toBe(true));
});

test('a converted chart is relinked when its folder has moved, but not when its disk is unplugged', async () => {
  const path = await writeChart('old/enc-charts/Bay.mbtiles');
  const disk = await writeChart('disk/Lake.mbtiles');
  for (const chart of [path, disk]) server.mountChart(chart);
  await server.stop();
  await rename(join(folder, 'old'), join(folder, 'new'));
  // Both files are now missing from their saved paths, just as if a disk were unplugged.
  await rename(join(folder, 'disk'), join(folder, 'away'));
  const moved = join(folder, 'new/enc-charts/Bay.mbtiles');
  server = newServer();
  await server.start();
  server.relinkMovedChart('Bay', moved);
  // Lake is offered a file of the same name, but its saved path was not in a folder `enc-charts`,
  // as Bay's was.
  server.relinkMovedChart('Lake', await writeChart('new/enc-charts/Lake.mbtiles'));
  expect(server.getMountedCharts()).toMatchObject([{ id: 'Bay', filePath: moved }]);
  // Opens the settings anew to see what has reached the disk, and is polled because they may still
  // be being written. Lake keeps its old path there, although it isn't among the mounted charts.
  const savedLinks = async () => (await openSettings(folder)).get('linkedCharts');
  await expect.poll(savedLinks).toEqual([
    { path: moved, id: 'Bay' },
    { path: disk, id: 'Lake' },
  ]);
});
