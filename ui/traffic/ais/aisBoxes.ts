import { RAD } from '../../../common/angles';
import { type Box, foldLongitude, type LatLng } from '../../../common/sphere';

/** Radius round the boat in which ships are watched, whatever the chart shows. */
export const WATCH_NM = 40;

/** Requested areas are rounded to this grid, so that a small move of the chart or the boat needs no new request. */
const GRID_DEG = 0.25;
const floorToGrid = (degrees: number) => Math.floor(degrees / GRID_DEG) * GRID_DEG;
const ceilToGrid = (degrees: number) => Math.ceil(degrees / GRID_DEG) * GRID_DEG;

/** The sea within 40 miles of the boat. */
export function boxRoundBoat({ lat, lng }: LatLng): Box {
  const latMargin = WATCH_NM / 60;
  const lngMargin = latMargin / Math.max(0.01, Math.cos(Math.min(89, Math.abs(lat) + latMargin) * RAD));
  return { south: lat - latMargin, north: lat + latMargin, west: lng - lngMargin, east: lng + lngMargin };
}

/** The areas to request for a box, rounded to the grid. A box across 180° is split there. */
export function aisBoxes({ south, west, north, east }: Box): Box[] {
  const rows = { south: Math.max(-90, floorToGrid(south)), north: Math.min(90, ceilToGrid(north)) };
  if (east - west >= 360 - 2 * GRID_DEG) return [{ ...rows, west: -180, east: 180 }];
  const gridWest = foldLongitude(floorToGrid(west));
  const gridEast = gridWest + ceilToGrid(east) - floorToGrid(west);
  if (gridEast <= 180) return [{ ...rows, west: gridWest, east: gridEast }];
  return [
    { ...rows, west: gridWest, east: 180 },
    { ...rows, west: -180, east: gridEast - 360 },
  ];
}
