import { type Box, shiftsIntoView } from '../../../common/sphere';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import { service } from '../../core/net/services';
import { useTideTime } from '../tides/useTideHeights';

/** The Channel and the Bay of Biscay, from the Spanish coast to the Strait of Dover. */
const SHOM_WATERS: Box = { south: 43.2, west: -9, north: 51.2, east: 2.5 };
const SHOM_DAYS = 5;

/** Why SHOM has no picture for a view and a moment; null where it should have one. */
export function shomLack(view: Box, at: number, now: number): 'shomWaters' | 'shomDays' | null {
  const { south, west, north, east } = SHOM_WATERS;
  const isInSight = view.south < north && view.north > south && shiftsIntoView(view, west, east).length > 0;
  if (!isInSight) return 'shomWaters';
  return at > now + SHOM_DAYS * DAY_MS ? 'shomDays' : null;
}

/** The step of a model that is nearest to the moment of the streams on the chart. */
export function useModelStep(hours: number): number {
  const stepMs = hours * HOUR_MS;
  return Math.round(useTideTime() / stepMs) * stepMs;
}

export const SHOM_STEP_HOURS = 1;
export const CMEMS_STEP_HOURS = 6;

export const SHOM_LAYER = 'HYDRODYN-SURF_HYCOM3D-SURF_R1000_MANGASC/u:v-mag';

export const shomScale = () =>
  `${service('shomCurrents').url}?service=WMS&version=1.1.1&request=GetLegendGraphic` +
  `&layer=${SHOM_LAYER}&layers=${SHOM_LAYER}&format=image/png`;

/** The tiles' own address names the layer. */
export function cmemsScale(): string {
  const tile = service('copernicusCurrents').url;
  const asked = tile.replace('request=GetTile', 'request=GetLegend').replace(/&(tile\w+|format)=[^&]*/g, '');
  return `${asked}&format=image/svg%2Bxml`;
}
