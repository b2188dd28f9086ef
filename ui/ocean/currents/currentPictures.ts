import { type Box, shiftsIntoView } from '../../../common/sphere';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import { service } from '../../core/net/services';
import { useTideTime } from '../tides/useTideHeights';

/** The Channel and the Bay of Biscay, from the Spanish coast to the Strait of Dover. */
const SHOM_WATERS: Box = { south: 43.2, west: -9, north: 51.2, east: 2.5 };
/** Length of the forecast of SHOM, the French hydrographic office. */
const SHOM_DAYS = 5;

/** Why SHOM has no images for a view and a time; null if it should have some. */
export function missingShomReason(
  view: Box,
  timeMs: number,
  nowMs: number,
): 'shomWaters' | 'shomDays' | null {
  const { south, west, north, east } = SHOM_WATERS;
  const isInSight = view.south < north && view.north > south && shiftsIntoView(view, west, east).length > 0;
  if (!isInSight) return 'shomWaters';
  return timeMs > nowMs + SHOM_DAYS * DAY_MS ? 'shomDays' : null;
}

/** The model's time step that is nearest to the time shown, in epoch milliseconds. */
export function useModelStep(stepHours: number): number {
  const stepMs = stepHours * HOUR_MS;
  return Math.round(useTideTime() / stepMs) * stepMs;
}

/** Time steps of the two services' models. CMEMS is the Copernicus Marine Service. */
export const SHOM_STEP_HOURS = 1;
export const CMEMS_STEP_HOURS = 6;

export const SHOM_LAYER = 'HYDRODYN-SURF_HYCOM3D-SURF_R1000_MANGASC/u:v-mag';

export const shomScaleUrl = () =>
  `${service('shomCurrents').url}?service=WMS&version=1.1.1&request=GetLegendGraphic` +
  `&layer=${SHOM_LAYER}&layers=${SHOM_LAYER}&format=image/png`;

/** Returns the address of the colour scale, derived from that of the tiles, which contains the layer's name. */
export function cmemsScaleUrl(): string {
  const tileUrl = service('copernicusCurrents').url;
  const legendUrl = tileUrl
    .replace('request=GetTile', 'request=GetLegend')
    .replace(/&(tile\w+|format)=[^&]*/g, '');
  return `${legendUrl}&format=image/svg%2Bxml`;
}
