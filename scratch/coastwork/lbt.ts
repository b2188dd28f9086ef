/*
 * Finds the land of the world in eight worker threads and joins the pieces at the tile borders.
 * tilesOf counts shore points per tile and puts the fullest first; the threads then take tiles
 * from that list one after another. Each tile's result is also written to /tmp/coastwork/t2 as it
 * arrives, and joinedAtSeams runs once all threads have ended.
 */
import { writeFileSync } from 'node:fs';
import { availableParallelism } from 'node:os';
import { Worker } from 'node:worker_threads';
import { type Box, foldLongitude } from '/work/coast/common/sphere';
import type { Path } from '/work/coast/tools/land/clipper';
import type { Sources } from '/work/coast/tools/land/movedLand';
import type { SharedShores } from '/work/coast/tools/land/shores';
import { joinedAtSeams } from '/work/coast/tools/land/strips';

/** A hair beyond the south pole, so that the pole lies on land. */
const BEYOND_POLE = -90.0001;
const TILE = { height: 5, width: 10 };

/** All tiles of the world, those with the most work first. */
function tilesOf({ points: positions }: SharedShores): Box[] {
  const columns = 360 / TILE.width;
  const points = new Array<number>((180 / TILE.height) * columns).fill(0);
  // Only the number of points per tile matters here, so the positions are read as one flat list,
  // without regard to where a shore ends.
  for (let i = 0; i < positions.length; i += 2) {
    const [lng, lat] = [foldLongitude(positions[i] as number) + 180, (positions[i + 1] as number) + 90];
    const tile = Math.floor(lat / TILE.height) * columns + (Math.floor(lng / TILE.width) % columns);
    if (tile >= 0) points[tile] = (points[tile] ?? 0) + 1;
  }
  return points
    .map((points, i) => {
      const south = Math.floor(i / columns) * TILE.height - 90;
      const west = (i % columns) * TILE.width - 180;
      // Only the southern edge of the lowest row moves, from -90 to -90.0001. Its north is still
      // -85, so it meets the next row exactly.
      return {
        points,
        tile: {
          south: south === -90 ? BEYOND_POLE : south,
          west,
          north: south + TILE.height,
          east: west + TILE.width,
        },
      };
    })
    .sort((a, b) => b.points - a.points)
    .map(({ tile }) => tile);
}

/** Finds the land of the whole world, tile by tile, in several threads. Waters that it encloses run clockwise. */
export async function landByTiles(workerData: Sources): Promise<Path[]> {
  const tiles = tilesOf(workerData.older);
  const land: Path[][] = [];
  let next = 0;
  const work = () =>
    new Promise<void>((resolve, reject) => {
      const worker = new Worker('./tools/run.mjs', {
        argv: ['tools/land/tileWorker.ts'],
        workerData,
        resourceLimits: { maxYoungGenerationSizeMb: 256, maxOldGenerationSizeMb: 3000 },
      });
      // Reading and raising next is one step on the main thread, so two workers cannot get the
      // same tile.
      let tile = next++;
      worker.on('error', reject);
      worker.on('message', (found: Path[]) => {
        land[tile] = found;
        // Each path becomes a flat list of x and y. The file is named after the tile's south and
        // west edges, such as 70_-30.json.
        { const t = tiles[tile]!; writeFileSync(`/tmp/coastwork/t2/${t.south}_${t.west}.json`, JSON.stringify(found.map((p) => p.flatMap(({ x, y }) => [x, y])))); console.log(tile, t.south, t.west, found.length, new Date().toISOString().slice(11, 19)); }
        tile = next++;
        if (tile < tiles.length) worker.postMessage(tiles[tile]);
        else worker.terminate().then(() => resolve(), reject);
      });
      worker.postMessage(tiles[tile]);
    });
  await Promise.all(Array.from({ length: Math.max(1, 8) }, work));
  return joinedAtSeams(land.flat());
}
