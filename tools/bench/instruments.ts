import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { setTimeout as pause } from 'node:timers/promises';
import { chromium } from '@playwright/test';
import { WebSocketServer } from 'ws';
import { findBrowser } from '../../host/platform/findBrowser.mjs';
import { serveWebApplication } from '../../test/webApplication';
import type { Figure } from '../bench';

/** How long the heap is watched: BENCH_MINUTES=10 for a whole watch. */
const MINUTES = Number(process.env.BENCH_MINUTES ?? 1);
const DELTAS_PER_SECOND = 20;

/** A boat under way whose instruments say something new twenty times a second. */
async function startStream() {
  const server = createServer((_, response) => response.writeHead(503).end());
  server.on('request', (request) => request.resume());
  const sockets = new WebSocketServer({ server });
  sockets.on('connection', (socket) => {
    socket.send(
      JSON.stringify({ name: 'Bench', version: '2', roles: ['main'], timestamp: new Date().toISOString() }),
    );
    let count = 0;
    const timer = setInterval(() => {
      const wave = Math.sin(count++ / 40);
      const values = {
        'navigation.position': { latitude: 43.2 + count * 1.35e-6, longitude: 5.3 + count * 5e-7 },
        'navigation.speedOverGround': 3 + wave,
        'navigation.headingTrue': 0.3 + 0.1 * wave,
        'environment.wind.speedApparent': 8 + wave,
        'environment.wind.angleApparent': 0.7 + 0.1 * wave,
        'environment.depth.belowKeel': 12 + wave,
      };
      const said = Object.entries(values).map(([path, value]) => ({ path, value }));
      const timestamp = new Date().toISOString();
      socket.send(JSON.stringify({ updates: [{ $source: 'bench', timestamp, values: said }] }));
    }, 1000 / DELTAS_PER_SECOND);
    socket.on('close', () => clearInterval(timer));
  });
  server.listen(0, '127.0.0.1');
  await once(server, 'listening');
  return { port: (server.address() as AddressInfo).port, close: () => server.close() };
}

/** The page under way: every instrument shown, the chart following the boat, close in. */
export async function underWay(): Promise<Figure[]> {
  const stream = await startStream();
  const web = await serveWebApplication();
  const browser = await chromium.launch({ executablePath: findBrowser() ?? undefined });
  try {
    const page = await browser.newPage({ viewport: { width: 1400, height: 900 } });
    await page.addInitScript((endpoint) => {
      localStorage.setItem('brivanta-onboarded', 'true');
      localStorage.setItem('brivanta-instruments-visible', 'true');
      localStorage.setItem('brivanta-signalk-endpoint', endpoint);
      localStorage.setItem('brivanta-map-view', '{"lat":43.2,"lng":5.3,"zoom":16}');
    }, `http://127.0.0.1:${stream.port}`);
    await page.goto(web.address);
    await page.getByRole('button', { name: 'Overlays' }).click();
    await page.getByRole('tab', { name: 'My vessel' }).click();
    await page.getByRole('button', { name: 'Center map on vessel' }).click();
    await page.getByText('Bench', { exact: true }).waitFor();

    const devTools = await page.context().newCDPSession(page);
    await devTools.send('Performance.enable');
    const metric = async (name: string) => {
      const { metrics } = await devTools.send('Performance.getMetrics');
      return metrics.find((one) => one.name === name)?.value ?? Number.NaN;
    };
    const heapMb = async () => {
      await devTools.send('HeapProfiler.collectGarbage');
      return (await metric('JSHeapUsedSize')) / 2 ** 20;
    };

    await pause(5000);
    const [busyBefore, from] = [await metric('TaskDuration'), performance.now()];
    await pause(20_000);
    const busy = (await metric('TaskDuration')) - busyBefore;
    const busyPercent = (100_000 * busy) / (performance.now() - from);

    const heapBefore = await heapMb();
    await pause(MINUTES * 60_000);
    const grown = (await heapMb()) - heapBefore;
    return [
      { what: 'main thread busy at 20 deltas a second', measured: busyPercent, atMost: 15, unit: '%' },
      { what: `heap grown in ${MINUTES} min`, measured: grown, atMost: 1, unit: 'MB' },
    ];
  } finally {
    await browser.close();
    await web.stop();
    stream.close();
  }
}
