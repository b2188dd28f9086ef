/*
 * Splits the world into tiles of 5 by 10 degrees and finds the land of each in worker threads. The
 * shores are copied once into shared memory, the tiles are ordered by their number of shore
 * points, and a worker gets its next tile when it has delivered one. Environment variables narrow
 * the tiles (ONLY), set the number of threads (WORKERS) and print a line per tile (LOG).
 */
import { availableParallelism } from 'node:os';
import { Worker } from 'node:worker_threads';
import { type Box, foldLongitude } from '../../common/sphere';
import type { Path } from './clipper';
import type { Sources } from './movedLand';

const TILE = { height: 5, width: 10 };

/** Puts shores into memory that all threads share. */
function shared(shores: readonly Float64Array[]): Float64Array[] {
  const length = shores.reduce((sum, shore) => sum + shore.length, 0);
  // One block holds all shores end to end and the returned arrays are views of it, so a worker
  // receives the memory itself and not a copy.
  const memory = new SharedArrayBuffer(length * Float64Array.BYTES_PER_ELEMENT);
  let start = 0;
  return shores.map((shore) => {
    const copy = new Float64Array(memory, start * Float64Array.BYTES_PER_ELEMENT, shore.length);
    copy.set(shore);
    start += shore.length;
    return copy;
  });
}

/** All tiles of the world, those with the most work first. */
function tilesOf(shores: readonly Float64Array[]): Box[] {
  const columns = 360 / TILE.width;
  const points = new Array<number>((180 / TILE.height) * columns).fill(0);
  for (const shore of shores)
    for (let i = 0; i < shore.length; i += 2) {
      const [lng, lat] = [foldLongitude(shore[i] as number) + 180, (shore[i + 1] as number) + 90];
      // Rows count from the south pole and columns from 180° west: longitude -25 and latitude 72
      // give row 32 and column 15, so tile 1167. The remainder brings a sum of 360 back to column
      // 0.
      const tile = Math.floor(lat / TILE.height) * columns + (Math.floor(lng / TILE.width) % columns);
      if (tile >= 0) points[tile] = (points[tile] ?? 0) + 1;
    }
  return points
    .map((points, i) => {
      const south = Math.floor(i / columns) * TILE.height - 90;
      const west = (i % columns) * TILE.width - 180;
      return { points, tile: { south, west, north: south + TILE.height, east: west + TILE.width } };
    })
    .sort((a, b) => b.points - a.points)
    .map(({ tile }) => tile);
}

/** Finds the land of the whole world, tile by tile, in several threads. */
export async function landByTiles(sources: Sources): Promise<Path[]> {
  const workerData: Sources = {
    older: shared(sources.older),
    coast: shared(sources.coast),
    dry: shared(sources.dry),
  };
  const only = process.env.ONLY?.split(' ').map((b) => b.split(',').map(Number));
  // A tile stays only if it lies wholly inside one of the boxes, given as south,west,north,east:
  // 70,-30,75,-10 keeps two tiles.
  const tiles = tilesOf(sources.older).filter((t) => !only || only.some((o) => t.south >= o[0]! && t.west >= o[1]! && t.north <= o[2]! && t.east <= o[3]!));
  console.log(tiles.length, 'tiles');
  const land: Path[][] = [];
  let next = 0;
  const work = () =>
    new Promise<void>((resolve, reject) => {
      const worker = new Worker('./tools/run.mjs', { argv: ['tools/land/tileWorker.ts'], workerData });
      let tile = next++;
      worker.on('error', reject);
      worker.on('message', (found: Path[]) => {
        // Results are stored by tile number, so their order does not depend on which thread
        // finishes first.
        land[tile] = found; if (process.env.LOG) console.log(tile, JSON.stringify(tiles[tile]), found.length, Date.now() % 1e7);
        tile = next++;
        if (tile < tiles.length) worker.postMessage(tiles[tile]);
        else worker.terminate().then(() => resolve(), reject);
      });
      worker.postMessage(tiles[tile]);
    });
  await Promise.all(Array.from({ length: Math.max(1, Number(process.env.WORKERS ?? availableParallelism() - 2)) }, work));
  return land.flat();
}
