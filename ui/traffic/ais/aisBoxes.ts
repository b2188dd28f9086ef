import { RAD } from '../../../common/angles';
import { type Box, boxAround, foldLongitude, type LatLng } from '../../../common/sphere';

/** Radius round the boat in which ships are watched, whatever the chart shows. */
export const WATCH_NM = 40;

/** The steps in which an area moves, so that it isn't asked for anew with each mile. */
const STEP_DEG = 0.25;
const down = (value: number) => Math.floor(value / STEP_DEG) * STEP_DEG;
const up = (value: number) => Math.ceil(value / STEP_DEG) * STEP_DEG;

/** Of the sea round the boat. */
export function boxRoundBoat({ lat, lng }: LatLng): Box {
  const margin = WATCH_NM / 60;
  const wide = margin / Math.max(0.01, Math.cos(Math.min(89, Math.abs(lat) + margin) * RAD));
  const box = boxAround([{ lat, lng }]) as Box;
  return { south: box.south - margin, north: box.north + margin, west: lng - wide, east: lng + wide };
}

/** The areas that cover a box, none of them across 180°. */
export function aisBoxes({ south, west, north, east }: Box): Box[] {
  const rows = { south: Math.max(-90, down(south)), north: Math.min(90, up(north)) };
  if (east - west >= 360 - 2 * STEP_DEG) return [{ ...rows, west: -180, east: 180 }];
  const from = foldLongitude(down(west));
  const to = from + up(east) - down(west);
  if (to <= 180) return [{ ...rows, west: from, east: to }];
  return [
    { ...rows, west: from, east: 180 },
    { ...rows, west: -180, east: to - 360 },
  ];
}
