import { execFile } from 'node:child_process';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { DatabaseSync } from '@photostructure/sqlite';
import { TileServerManager } from '../../host/services/tiles/tileServerManager';
import { openSettings } from '../../host/store';
import type { Figure } from '../bench';

// Benchmark of the tile server for MBTiles charts.

const CHARTS = 200;
const TILES = 64;
const TILE_BYTES = 15_000;
const REQUESTS = 40_000;

/**
 * Source of a minimal HTTP client that runs in its own process. It requests tiles over eight keep-alive connections and prints
 * the seconds it took. It only counts bytes, because Node's own client takes twice as long for a tile as the server does.
 */
const CLIENT = `
const [, port, count] = process.argv;
let asked = 0, answered = 0;
const started = process.hrtime.bigint();
for (let i = 0; i < 8; i++) {
  let expected = 0, received = 0;
  const connection = require('node:net').connect(Number(port), '127.0.0.1');
  const next = () => {
    if (asked >= count) return;
    const n = asked++;
    const path = '/tiles/chart%20' + (n % ${CHARTS}) + '/6/' + (n % ${TILES}) + '/0';
    connection.write('GET ' + path + ' HTTP/1.1\\r\\nHost: localhost\\r\\n\\r\\n');
  };
  connection.on('data', (bytes) => {
    expected ||= bytes.indexOf('\\r\\n\\r\\n') + 4 + ${TILE_BYTES};
    received += bytes.length;
    if (received < expected) return;
    expected = received = 0;
    if (++answered == count) { console.log(Number(process.hrtime.bigint() - started) / 1e9); process.exit(); }
    next();
  });
  next();
}
`;

function writeChart(file: string) {
  const chart = new DatabaseSync(file);
  chart.exec(
    'CREATE TABLE tiles (zoom_level INTEGER, tile_column INTEGER, tile_row INTEGER, tile_data BLOB)',
  );
  chart.exec('CREATE UNIQUE INDEX tile ON tiles (zoom_level, tile_column, tile_row)');
  const insert = chart.prepare('INSERT INTO tiles VALUES (6, ?, 63, ?)');
  chart.exec('BEGIN');
  for (let column = 0; column < TILES; column++) insert.run(column, Buffer.alloc(TILE_BYTES, column));
  chart.exec('COMMIT');
  chart.close();
}

/** The tile server with many charts: start-up, requests and memory. */
export async function linkedCharts(): Promise<Figure[]> {
  const folder = await mkdtemp(join(tmpdir(), 'bench-charts-'));
  const files = Array.from({ length: CHARTS }, (_, i) => join(folder, `chart ${i}.mbtiles`));
  for (const file of files) writeChart(file);
  const server = new TileServerManager({ port: 0, pageOrigin: '', settings: await openSettings(folder) });
  try {
    await server.start();
    for (const file of files) server.mountChart(file);
    await server.stop();
    const before = process.memoryUsage().rss;
    const started = performance.now();
    await server.start();
    const openedMs = performance.now() - started;
    const client = ['-e', CLIENT, new URL(server.getEndpoint()).port, String(REQUESTS)];
    const { stdout } = await promisify(execFile)(process.execPath, client);
    const memory = (process.memoryUsage().rss - before) / 1e6;
    return [
      { label: `${CHARTS} charts open`, measured: openedMs, atMost: 1000, unit: 'ms' },
      { label: 'a tile over HTTP', measured: (Number(stdout) / REQUESTS) * 1e6, atMost: 100, unit: 'µs' },
      { label: 'memory after all tiles', measured: memory, atMost: 150, unit: 'MB' },
    ];
  } finally {
    await server.stop();
    await rm(folder, { recursive: true });
  }
}
