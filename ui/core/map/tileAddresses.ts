import { RAD } from '../../../common/angles';
import { boxAround, type LatLng, unwrapPath } from '../../../common/sphere';

export interface TilePlace {
  x: number;
  y: number;
  z: number;
}

/** The URL of a tile. What is fetched ahead has the same one as what the chart asks for later. */
export const tileAddress = (template: string, { x, y, z }: TilePlace) =>
  template.replace('{z}', String(z)).replace('{x}', String(x)).replace('{y}', String(y));

const clamped = (tile: number, z: number) => Math.min(2 ** z - 1, Math.max(0, tile));

/** West of the date line the columns go on below 0, east of it above the last one. */
function tileAt({ lat, lng }: LatLng, z: number): { x: number; y: number } {
  const latRad = lat * RAD;
  const down = (1 - Math.asinh(Math.tan(latRad)) / Math.PI) / 2;
  return { x: Math.floor(((lng + 180) / 360) * 2 ** z), y: clamped(Math.floor(down * 2 ** z), z) };
}

export function latLngToTileXY(lat: number, lng: number, z: number): { x: number; y: number } {
  const { x, y } = tileAt({ lat, lng }, z);
  return { x: clamped(x, z), y };
}

/** Closer charts are only wanted along the way itself. */
const BOX_ZOOM = 10;

/** The tiles of a straight line between two others, both ends included. */
function lineOfTiles(from: { x: number; y: number }, to: { x: number; y: number }) {
  const [dx, dy] = [Math.abs(to.x - from.x), Math.abs(to.y - from.y)];
  const [stepX, stepY] = [Math.sign(to.x - from.x), Math.sign(to.y - from.y)];
  const line = [{ ...from }];
  let { x, y } = from;
  let error = dx - dy;
  while (x !== to.x || y !== to.y) {
    const twice = 2 * error;
    if (twice > -dy) {
      error -= dy;
      x += stepX;
    }
    if (twice < dx) {
      error += dx;
      y += stepY;
    }
    line.push({ x, y });
  }
  return line;
}

/**
 * The tiles that a route needs, each once: all around it at low zooms, closer in those along its legs. A leg goes the short
 * way, also over 180 degrees.
 */
export function tileUrlsForRoute(
  waypoints: readonly LatLng[],
  zooms: readonly number[],
  template: string,
  margin = 2,
): string[] {
  const urls: string[] = [];
  const box = boxAround(waypoints);
  if (!box) return [];
  const path = unwrapPath(waypoints);
  for (const z of zooms) {
    const known = new Set<number>(); // along a leg each tile comes up many times
    const add = (west: number, east: number, north: number, south: number) => {
      const columns = Math.min(east - west + 1, 2 ** z);
      for (let column = 0; column < columns; column++) {
        const x = (((west + column) % 2 ** z) + 2 ** z) % 2 ** z;
        for (let y = clamped(north, z); y <= clamped(south, z); y++) {
          if (known.has(x * 2 ** z + y)) continue;
          known.add(x * 2 ** z + y);
          urls.push(tileAddress(template, { x, y, z }));
        }
      }
    };
    const around = ({ x, y }: { x: number; y: number }, reach: number) =>
      add(x - reach, x + reach, y - reach, y + reach);
    if (z <= BOX_ZOOM) {
      const first = tileAt({ lat: box.north, lng: box.west }, z);
      const last = tileAt({ lat: box.south, lng: box.east }, z);
      add(first.x - margin, last.x + margin, first.y - margin, last.y + margin);
    } else if (path.length > 1) {
      const reach = Math.max(1, margin);
      const tiles = path.map((waypoint) => tileAt(waypoint, z));
      tiles.forEach((tile, i) => {
        const next = tiles[i + 1];
        if (next) for (const passed of lineOfTiles(tile, next)) around(passed, reach);
        around(tile, reach + 1);
      });
    }
  }
  return urls;
}
