/*
 * Takes a manager with an empty folder through two starts, first with nothing on its port and then
 * with a small HTTP server that answers `/health` as the detection program would.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { json, startLoopbackServer } from '../../loopbackServer';
import { freePort } from '../../ports';
import { ShipDetectionManager } from './shipDetectionManager';

test('a running detection program is used and never stopped; without one the installation is offered', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'detection-'));
  const port = await freePort();
  const manager = new ShipDetectionManager({ port, folder, pageOrigin: 'http://brivanta.localhost:8046' });
  const offer = { state: 'stopped', offeredBytes: expect.any(Number) };
  expect(manager.getStatus()).toMatchObject(offer);
  // `start` alone doesn't permit a download, so the status stays the same offer.
  await manager.start();
  expect(manager.getStatus()).toMatchObject(offer);

  const runningProgram = await startLoopbackServer(port, {
    // A camera can have a panoramic lens and one that turns and zooms (PTZ).
    '/health': () => json({ modelLoaded: true, panoConnected: false, ptzConnected: true }),
  });
  await manager.start();
  // `toEqual` also proves that `offeredBytes` is gone, although the folder is still empty: a
  // running program needs no installation.
  expect(manager.getStatus()).toEqual({
    state: 'running',
    message: 'Ship detection ready (model: loaded)',
    modelLoaded: true,
    panoConnected: false,
    ptzConnected: true,
    port,
  });
  await manager.stop();
  expect(manager.getStatus().message).toContain('Ship detection stopped');
  // The server must still answer after `stop`, because the manager didn't start it.
  expect((await fetch(`${manager.getEndpoint()}/health`)).ok).toBe(true);
  await runningProgram.close();
  await rm(folder, { recursive: true });
});
