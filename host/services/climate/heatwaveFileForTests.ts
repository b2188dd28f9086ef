/*
 * Writes a small heatwave file to a temporary folder and returns its bytes, so that a test can
 * publish it and `readHeatwaveGrid` can open it. Categories and mask are both derived from
 * `places`, which runs row by row as the reader expects.
 */
import { mkdtemp, readFile, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import h5wasm from 'h5wasm/node';

const STEP_DEG = 0.5;

/** A made-up file in the format of NOAA's data on marine heatwaves, on a coarser grid. The northernmost row comes first. */
export async function heatwaveFile(isLand: (lat: number, lng: number) => boolean): Promise<Uint8Array> {
  await h5wasm.ready;
  const lats = Float32Array.from({ length: 180 / STEP_DEG }, (_, i) => 90 - (i + 0.5) * STEP_DEG);
  const lngs = Float32Array.from({ length: 360 / STEP_DEG }, (_, i) => (i + 0.5) * STEP_DEG - 180);
  const places = [...lats].flatMap((lat) => [...lngs].map((lng) => [lat, lng] as const));
  // The product runs from -6 to 6 at most, so the categories run from 0 to 5: 3 gives 2, and
  // negative values give 0.
  const heat = places.map(([lat, lng]) =>
    Math.max(0, Math.ceil(6 * Math.sin(lng / 14) * Math.cos(lat / 9)) - 1),
  );
  // The coast is sampled every two degrees, to save time.
  const land = Array.from({ length: 90 * 180 }, (_, i) =>
    isLand(2 * Math.floor(i / 180) - 89, 2 * (i % 180) - 179),
  );
  // Finds the two-degree square of a place: 89.75°, -179.75° is in row 89 and column 0, sampled at
  // 89°, -179°.
  const mask = places.map(([lat, lng]) =>
    land[Math.floor((lat + 90) / 2) * 180 + Math.floor((lng + 180) / 2)] ? 1 : 0,
  );
  const folder = await mkdtemp(join(tmpdir(), 'heatwaves-'));
  const path = join(folder, 'day.nc');
  const file = new h5wasm.File(path, 'w');
  const shape = [1, lats.length, lngs.length];
  file.create_dataset({ name: 'lat', data: lats });
  file.create_dataset({ name: 'lon', data: lngs });
  file.create_dataset({ name: 'heatwave_category', data: Int8Array.from(heat), shape });
  file.create_dataset({ name: 'mask', data: Int8Array.from(mask), shape });
  file.close();
  const bytes = await readFile(path);
  await rm(folder, { recursive: true });
  return bytes;
}
