import type { Box } from '../../../common/sphere';
import type { TideHeightGrid } from '../../../common/tideService';
import type { GridCells } from '../../core/map/canvas/paintCells';

/** Minimum zoom of the layer: below it the grid would be too large. */
export const TIDE_MIN_ZOOM = 5;
const TIDE_CELL_OPACITY = 0.45;

/** RGB colours from the lowest to the highest water. */
const STOPS = [
  [15, 32, 100],
  [30, 80, 180],
  [50, 180, 220],
  [220, 220, 60],
  [220, 100, 30],
] as const;
/** Fallback for a scale whose ends are equal, which would mean a division by zero. `tideCells` keeps them `MIN_SPAN_M` apart. */
const LEVEL_COLOUR = 'rgba(100,149,237,0.6)';

/** Spacing of the grid in degrees. */
export function tideGridResolution(zoom: number): number {
  if (zoom >= 10) return 0.02;
  if (zoom >= 8) return 0.05;
  if (zoom >= 7) return 0.1;
  return zoom >= 6 ? 0.2 : 0.5;
}

export function tideHeightColor(height: number, min: number, max: number): string {
  const span = max - min;
  if (span <= 0) return LEVEL_COLOUR;
  const scaleIndex = Math.max(0, Math.min(1, (height - min) / span)) * (STOPS.length - 1);
  const i = Math.min(Math.floor(scaleIndex), STOPS.length - 2);
  const from = STOPS[i] as (typeof STOPS)[number];
  const to = STOPS[i + 1] as (typeof STOPS)[number];
  return `rgba(${from.map((low, k) => Math.round(low + (scaleIndex - i) * ((to[k] as number) - low))).join()},0.7)`;
}

/** Minimum span of the colour scale, so that nearly equal heights get nearly equal colours. */
const MIN_SPAN_M = 1;

/** The colour scale as a CSS gradient, for the legend. */
export const TIDE_SCALE = `linear-gradient(to right, ${STOPS.map((stop) => `rgb(${stop.join()})`).join()})`;

/** Extends a view's box to multiples of `step`, so that the grid cells don't shift when the view moves. */
export function boxInSteps({ south, west, north, east }: Box, step: number): Box {
  const roundDown = (deg: number) => Math.floor(deg / step) * step;
  const roundUp = (deg: number) => Math.ceil(deg / step) * step;
  return {
    south: Math.max(-90, roundDown(south)),
    west: roundDown(west),
    north: Math.min(90, roundUp(north)),
    east: roundUp(east),
  };
}

/** The coloured cells for a grid of heights, without those on land. */
export function tideCells(
  { lats, lngs, rows, min_height, max_height }: TideHeightGrid,
  stepDeg: number,
  isLand: (lat: number, lng: number) => boolean,
): GridCells {
  const low = min_height ?? 0;
  const high = max_height ?? 1;
  const marginM = Math.max(0, MIN_SPAN_M - (high - low)) / 2;
  const places = lats.flatMap((lat, i) =>
    lngs.flatMap((lng, j) => {
      const height = rows[i]?.[j] ?? null;
      if (height === null || isLand(lat, lng)) return [];
      return [{ lat, lng, colour: tideHeightColor(height, low - marginM, high + marginM) }];
    }),
  );
  return { places, stepDeg, opacity: TIDE_CELL_OPACITY };
}
