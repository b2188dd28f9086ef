import { readFileSync, writeFileSync } from 'node:fs';
import { type Box, foldLongitude } from '../../common/sphere';
import type { Path } from './clipper';
import type { Sources } from './movedLand';
import type { SharedShores } from './shores';
import { joinedAtSeams } from './strips';
import { inThreads } from './threads';

/** A hair beyond the south pole, so that the pole lies on land. */
const BEYOND_POLE = -90.0001;
const TILE = { height: 5, width: 10 };

/** The last result, kept so that a later step can be repeated without it. */
const SAVED = '.cache/landByTiles.bin';

/** All tiles of the world, those with the most work first. */
export function tilesOf({ points: positions }: SharedShores): Box[] {
  const columns = 360 / TILE.width;
  const points = new Array<number>((180 / TILE.height) * columns).fill(0);
  for (let i = 0; i < positions.length; i += 2) {
    const [lng, lat] = [foldLongitude(positions[i] as number) + 180, (positions[i + 1] as number) + 90];
    const tile = Math.floor(lat / TILE.height) * columns + (Math.floor(lng / TILE.width) % columns);
    if (tile >= 0) points[tile] = (points[tile] ?? 0) + 1;
  }
  return points
    .map((points, i) => {
      const south = Math.floor(i / columns) * TILE.height - 90;
      const west = (i % columns) * TILE.width - 180;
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
export async function landByTiles(sources: Sources): Promise<Path[]> {
  const tiles = await inThreads<Box, Path[]>('tools/land/tileWorker.ts', tilesOf(sources.older), sources);
  const land = joinedAtSeams(tiles.flat());
  writeFileSync(
    SAVED,
    Int32Array.from(land.flatMap((path) => [path.length, ...path.flatMap(({ x, y }) => [x, y])])),
  );
  return land;
}

/** The last result of `landByTiles`. */
export function savedLandByTiles(): Path[] {
  const bytes = readFileSync(SAVED);
  const numbers = new Int32Array(bytes.buffer, bytes.byteOffset, bytes.length / 4);
  const land: Path[] = [];
  for (let i = 0; i < numbers.length; ) {
    const start = i + 1;
    i = start + 2 * (numbers[i] as number);
    land.push(
      Array.from({ length: (i - start) / 2 }, (_, corner) => ({
        x: numbers[start + 2 * corner] as number,
        y: numbers[start + 2 * corner + 1] as number,
      })),
    );
  }
  return land;
}
