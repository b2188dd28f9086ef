import { execFile } from 'node:child_process';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { DatabaseSync } from '@photostructure/sqlite';
import { TileServerManager } from '../../host/services/tiles/tileServerManager';
import { openSettings } from '../../host/store';
import type { Figure } from '../bench';

const CHARTS = 200;
const TILES = 64;
const TILE_BYTES = 15_000;
const ASKED = 40_000;

/**
 * Asks for tiles from a process of its own, over eight connections that stay open, and prints the seconds it took. It
 * only counts the bytes that come back: Node's own client takes twice as long for a tile as the server does.
 */
const SAILOR = `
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
    const sailor = ['-e', SAILOR, new URL(server.getEndpoint()).port, String(ASKED)];
    const { stdout } = await promisify(execFile)(process.execPath, sailor);
    const memory = (process.memoryUsage().rss - before) / 1e6;
    return [
      { what: `${CHARTS} charts open`, measured: openedMs, atMost: 1000, unit: 'ms' },
      { what: 'a tile over HTTP', measured: (Number(stdout) / ASKED) * 1e6, atMost: 100, unit: 'µs' },
      { what: 'memory after all tiles', measured: memory, atMost: 150, unit: 'MB' },
    ];
  } finally {
    await server.stop();
    await rm(folder, { recursive: true });
  }
}
