import { RAD } from '../../../../common/angles';
import type { Box } from '../../../../common/sphere';

/** The limit of the web Mercator projection, at which the world becomes a square. */
export const MAX_LAT = 85.0511;

/** From 0 at 180° W to 1 at 180° E. */
export const mercatorX = (lng: number) => (lng + 180) / 360;

/** From 0 at the north edge to 1 at the south edge. */
export function mercatorY(lat: number): number {
  const limitedLat = Math.max(-MAX_LAT, Math.min(MAX_LAT, lat));
  return 0.5 - Math.log(Math.tan(Math.PI / 4 + (limitedLat / 2) * RAD)) / (2 * Math.PI);
}

const latOf = (y: number) => (2 * Math.atan(Math.exp((0.5 - y) * 2 * Math.PI))) / RAD - 90;

/** The part of the chart on a canvas. All lengths are pixels; `left` and `top` count from the world's north-west corner. */
export interface Frame {
  zoom: number;
  /** Width of the whole world at this zoom. */
  worldPx: number;
  left: number;
  top: number;
  width: number;
  height: number;
}

/** The area that a frame covers. Its longitudes can be beyond 180°. */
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
