import { join } from 'node:path';
import { Readable } from 'node:stream';
import { setTimeout as pause } from 'node:timers/promises';
import { expect, type Page } from '@playwright/test';
import type { SeenShip } from '../common/shipDetection';
import { startProgram, waitUntilReady } from '../host/childProgram';
import { type HttpResponse, startLoopbackServer } from '../host/loopbackServer';
import { freePort } from '../host/ports';
import { drawnSea } from '../host/services/shipDetection/demonstration';
import { root, testShipDetection } from '../tools/setup.mjs';
import { runAfterTest, test } from './ending';

/** Simulates a network camera with a login, which sends the images that the test sets. */
async function startCamera(page: Page) {
  const login = `Basic ${Buffer.from("skipper:it's 50% salt").toString('base64')}`;
  let images: Buffer[] = [];
  let isFrozen = false;
  async function* frames() {
    for (let i = 0; ; await pause(200)) {
      const image = images[i % images.length];
      if (!image) continue;
      if (!isFrozen) i++;
      yield `--next\r\nContent-Type: image/jpeg\r\nContent-Length: ${image.length}\r\n\r\n`;
      yield image;
      yield '\r\n';
    }
  }
  const server = await startLoopbackServer(0, {
    '/stream'({ headers }): HttpResponse {
      if (headers.authorization !== login) {
        return { status: 401, headers: { 'WWW-Authenticate': 'Basic realm="camera"' } };
      }
      const type = 'multipart/x-mixed-replace; boundary=next';
      return { status: 200, headers: { 'Content-Type': type }, body: Readable.from(frames()) };
    },
  });
  runAfterTest(() => server.close());
  await page.setViewportSize({ width: 1280, height: 720 });
  return {
    address: `http://127.0.0.1:${server.port}/stream`,
    /**
     * Films a drawing of the sea. Alternates between two slightly different images, since those of a real camera always differ.
     */
    async show(sea: string) {
      await page.setContent(`<body style="margin:0;overflow:hidden;background:#4d7896">${sea}`);
      const first = await page.screenshot({ type: 'jpeg' });
      await page.addStyleTag({ content: 'body::after{content:".";position:fixed;top:0;left:0}' });
      images = [first, await page.screenshot({ type: 'jpeg' })];
    },
    /** Keeps sending the same image, like a camera that hangs. */
    freeze() {
      isFrozen = true;
    },
  };
}

/** Starts the ship detection server as the host does. Returns a function that sends requests to it. */
async function startLookout() {
  const port = await freePort();
  const program = startProgram(process.execPath, [join(root, 'dist/host/shipDetectionServer.js')], {
    env: { ...process.env, SHIP_DETECTION_PORT: String(port), SHIP_DETECTION_FOLDER: testShipDetection },
    stdio: 'inherit',
  });
  runAfterTest(() => program.stop(3000));
  const ask = async (path: string, posted?: object) => {
    const body = posted && { method: 'POST', body: JSON.stringify(posted) };
    return (await fetch(`http://127.0.0.1:${port}${path}`, body)).json();
  };
  await waitUntilReady(program, () => ask('/health'));
  return ask;
}

test('ship detection finds a yacht’s bearing on a heeling boat and nothing on an empty sea, and reports night, fog and a frozen camera', async ({
  page,
}) => {
  const [camera, ask] = await Promise.all([startCamera(page), startLookout()]);
  // The yacht is a quarter of the image's width to the right of its centre: atan(0.5 × tan 30°) = 16.1° to starboard. The image
  // is turned as on a boat that heels to starboard.
  await camera.show(drawnSea('yacht', 0.75).replace('<svg ', '<svg style="transform:rotate(-15deg)" '));
  const config = { host: camera.address, username: 'skipper', viewAngleDeg: 60 };
  expect(await ask('/config', { ...config, password: 'wrong' })).toMatchObject({ fault: 'passwordWrong' });
  expect(await ask('/config', { ...config, password: "it's 50% salt" })).toHaveProperty('isPasswordKept');
  await ask('/detection/toggle', { enabled: true });
  const look = () => ask('/detections?heading=350&sun=up'); // without a heel angle from the instruments
  let ships: { detection: SeenShip }[] = [];
  await expect.poll(async () => (ships = await look())).toHaveLength(1);
  const [ship] = ships;
  expect(Math.abs(Number(ship?.detection.relativeBearing) - 16.1)).toBeLessThan(1);
  expect(Math.abs(Number(ship?.detection.bearing) - 6.1)).toBeLessThan(1);

  await camera.show(drawnSea(null));
  await expect.poll(look).toEqual([]);
  await camera.show(drawnSea('yacht').replace('<svg ', '<svg style="filter:brightness(.2)" '));
  await expect.poll(look).toMatchObject({ blind: 'dark' });
  await camera.show('<div style="height:100vh;background:#b4bcc2">');
  await expect.poll(look).toMatchObject({ blind: 'noHorizon' });
  camera.freeze();
  await expect.poll(look).toMatchObject({ blind: 'lost' });
});
