import { RAD } from '../../../common/angles';
import { boxAround, type LatLng, unwrapPath } from '../../../common/sphere';

export interface TilePlace {
  x: number;
  y: number;
  z: number;
}

/** The URL of a tile. Use it for preloading too, since a tile is only found in the cache under the same URL. */
export const tileAddress = (template: string, { x, y, z }: TilePlace) =>
  template.replace('{z}', String(z)).replace('{x}', String(x)).replace('{y}', String(y));

const clamped = (tile: number, z: number) => Math.min(2 ** z - 1, Math.max(0, tile));

/** The tile that contains a position. For longitudes beyond 180°, its column is negative or beyond the last one. */
function tileAt({ lat, lng }: LatLng, z: number): { x: number; y: number } {
  const mercatorY = (1 - Math.asinh(Math.tan(lat * RAD)) / Math.PI) / 2;
  return { x: Math.floor(((lng + 180) / 360) * 2 ** z), y: clamped(Math.floor(mercatorY * 2 ** z), z) };
}

/** The circle around a tile. */
export function circleOfTile({ x, y, z }: TilePlace): { centre: LatLng; radiusNm: number } {
  const lat = Math.atan(Math.sinh(Math.PI * (1 - (2 * (y + 0.5)) / 2 ** z))) / RAD;
  const widthDeg = 360 / 2 ** z;
  const centre = { lat, lng: (x + 0.5) * widthDeg - 180 };
  return { centre, radiusNm: widthDeg * 60 * Math.cos(lat * RAD) * Math.SQRT1_2 };
}

/** The tile that contains a position. A longitude beyond 180° gets the tile at the edge of the map. */
export function latLngToTileXY(lat: number, lng: number, z: number): { x: number; y: number } {
  const { x, y } = tileAt({ lat, lng }, z);
  return { x: clamped(x, z), y };
}

/** Up to this zoom all tiles around a route are preloaded, beyond it only those along its legs. */
const BOX_ZOOM = 10;

/** The tiles on a straight line between two tiles, both included, by Bresenham's algorithm. */
function lineOfTiles(from: { x: number; y: number }, to: { x: number; y: number }) {
  const dx = Math.abs(to.x - from.x);
  const dy = Math.abs(to.y - from.y);
  const stepX = Math.sign(to.x - from.x);
  const stepY = Math.sign(to.y - from.y);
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
 * The URLs of all tiles that a route needs, without duplicates: the whole area around it at low zooms, and the tiles along
 * its legs at higher ones, as far as `isWanted`. A leg takes the shorter way round the world, also across 180°. `margin` is in tiles.
 */
export function tileUrlsForRoute(
  waypoints: readonly LatLng[],
  zooms: readonly number[],
  template: string,
  margin = 2,
  isWanted: (tile: TilePlace) => boolean = () => true,
): string[] {
  const urls: string[] = [];
  const box = boxAround(waypoints);
  if (!box) return [];
  const path = unwrapPath(waypoints);
  for (const z of zooms) {
    const addedTiles = new Set<number>();
    const add = (west: number, east: number, north: number, south: number) => {
      const columns = Math.min(east - west + 1, 2 ** z);
      for (let column = 0; column < columns; column++) {
        const x = (((west + column) % 2 ** z) + 2 ** z) % 2 ** z;
        for (let y = clamped(north, z); y <= clamped(south, z); y++) {
          const index = x * 2 ** z + y;
          if (addedTiles.has(index)) continue;
          addedTiles.add(index);
          if (isWanted({ x, y, z })) urls.push(tileAddress(template, { x, y, z }));
        }
      }
    };
    const addAround = ({ x, y }: { x: number; y: number }, reach: number) =>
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
        if (next) for (const tileOnLeg of lineOfTiles(tile, next)) addAround(tileOnLeg, reach);
        addAround(tile, reach + 1);
      });
    }
  }
  return urls;
}
