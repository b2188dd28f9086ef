import { RAD } from '../../../../common/angles';
import type { Box } from '../../../../common/sphere';

/** The world is square in this projection, which cuts it off at 85° north and south. */
export const MAX_LAT = 85.0511;

/** From 0 at 180° W to 1 at 180° E. */
export const mercatorX = (lng: number) => (lng + 180) / 360;

/** From 0 at the north edge to 1 at the south edge. */
export function mercatorY(lat: number): number {
  const held = Math.max(-MAX_LAT, Math.min(MAX_LAT, lat));
  return 0.5 - Math.log(Math.tan(Math.PI / 4 + (held / 2) * RAD)) / (2 * Math.PI);
}

const latOf = (y: number) => (2 * Math.atan(Math.exp((0.5 - y) * 2 * Math.PI))) / RAD - 90;

/** A piece of the chart on a canvas, in pixels of the whole world at its zoom. */
export interface Frame {
  zoom: number;
  worldPx: number;
  left: number;
  top: number;
  width: number;
  height: number;
}

/** What a frame covers. Its longitudes go on beyond 180°. */
export function boxOfFrame({ worldPx, left, top, width, height }: Frame): Box {
  return {
    south: latOf((top + height) / worldPx),
    west: (left / worldPx) * 360 - 180,
    north: latOf(top / worldPx),
    east: ((left + width) / worldPx) * 360 - 180,
  };
}

export const xInFrame = (frame: Frame, lng: number) => mercatorX(lng) * frame.worldPx - frame.left;
export const yInFrame = (frame: Frame, lat: number) => mercatorY(lat) * frame.worldPx - frame.top;
export const latInFrame = (frame: Frame, y: number) => latOf((frame.top + y) / frame.worldPx);
export const lngInFrame = (frame: Frame, x: number) => ((frame.left + x) / frame.worldPx) * 360 - 180;
