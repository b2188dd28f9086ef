import type { Box, LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { WeatherGrid } from '../../weather/passage/weatherGrid';
import { defaultIsochroneConfig } from '../isochroneConfig';
import { BUILTIN_POLARS } from '../polar/builtinPolars';
import type { Polar } from '../polar/polar';
import { computeIsochroneRoute } from './computeIsochroneRoute';
import type { RoutingTask } from './routingTask';

/** When the test passages depart, and when their weather begins. */
export const START = Date.UTC(2026, 5, 1);

export const CRUISER = BUILTIN_POLARS[0] as Polar;

/** The routing task of a typical cruiser that departs at `START`. Each test adds `ways`, or `legs` for `computePassage`. */
export const CRUISER_TASK: Omit<RoutingTask, 'ways'> = {
  polar: CRUISER,
  config: defaultIsochroneConfig(START),
  barriers: [],
  fuelLph: 0,
  now: START,
};

/** Computes the isochrone route along one of the `ways`. Rejects if there is none. */
export async function routed(ways: LatLng[][], grid: WeatherGrid, change: Partial<RoutingTask> = {}) {
  const config = { ...defaultIsochroneConfig(START), objective: 'fastest' as const };
  const task = { ...CRUISER_TASK, ways, config, ...change };
  const result = await computeIsochroneRoute(task, grid);
  if (!result) throw new Error('not routed');
  return result;
}

/** The wind at a position, some hours after `START`; null if it is unknown. */
export type WindAt = (lat: number, lng: number, hours: number) => { speed: number; direction: number } | null;

const WORLD = { south: -90, north: 90, west: -180, east: 180 };

/**
 * A weather grid with wind from a formula, known for `hoursKnown` hours, and without waves or currents. Set `bounds`
 * for a passage that can't arrive: its search covers the whole area, by default the world, which takes too long.
 */
export function weatherOf(windAt: WindAt, hoursKnown?: number, bounds: Box = WORLD): WeatherGrid {
  const getWindAt = (lat: number, lng: number, timeMs: number) => {
    const hours = (timeMs - START) / HOUR_MS;
    const wind = hours > (hoursKnown ?? Number.POSITIVE_INFINITY) ? null : windAt(lat, lng, hours);
    return wind && { ...wind, gust: null };
  };
  const timeRange = hoursKnown && { timeRange: { startMs: START, endMs: START + hoursKnown * HOUR_MS } };
  const nothing = {
    getWavesAt: () => null,
    getCurrentAt: () => null,
    getPressureAt: () => null,
    series: {},
  };
  return { getWindAt, bounds, ...nothing, ...timeRange } as unknown as WeatherGrid;
}

const SAILS_KN = 7;
/**
 * A boat that sails at the same speed on every heading, and motors in a calm. So the best way round an obstacle can be
 * computed with plain geometry.
 */
export const ALL_ROUND: Polar = {
  name: '',
  tws: [2, 10],
  twa: [0, 180],
  speeds: [0, 180].map(() => [2.5, SAILS_KN]),
};

/**
 * Length of the shortest way round a circle that lies on a straight course of twice `halfNm`. Its centre is abeam of
 * the half-way point, `offNm` off the course. The way consists of two tangents and the arc between them.
 */
function roundNm(halfNm: number, offNm: number, radiusNm: number): number {
  const toCentre = Math.hypot(halfNm, offNm);
  const arcRad = 2 * (Math.atan2(halfNm, offNm) - Math.acos(radiusNm / toCentre));
  return 2 * Math.sqrt(toCentre ** 2 - radiusNm ** 2) + radiusNm * arcRad;
}

/** Passages along the equator past a round gale or calm, with the best possible time for the `ALL_ROUND` boat. */
export const KNOWN_PASSAGES = [
  { obstacle: 'a gale beside the course', halfNm: 500, offNm: 100, radiusNm: 200, windKn: 45 },
  { obstacle: 'a small gale right ahead', halfNm: 150, offNm: 0, radiusNm: 75, windKn: 45 },
  { obstacle: 'a large gale right ahead', halfNm: 500, offNm: 0, radiusNm: 250, windKn: 45 },
  { obstacle: 'a calm beside the course', halfNm: 500, offNm: 100, radiusNm: 150, windKn: 1 },
  { obstacle: 'a calm right ahead', halfNm: 150, offNm: 0, radiusNm: 75, windKn: 1 },
].map(({ obstacle, halfNm, offNm, radiusNm, windKn }) => ({
  obstacle,
  way: [-halfNm, halfNm].map((nm): LatLng => ({ lat: 0, lng: -25 + nm / 60 })),
  weather: weatherOf((lat, lng) => ({
    speed: Math.hypot(lat * 60 - offNm, (lng + 25) * 60) < radiusNm ? windKn : 15,
    direction: 90,
  })),
  bestHours: roundNm(halfNm, offNm, radiusNm) / SAILS_KN,
}));
