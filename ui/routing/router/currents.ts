import type { WeatherLookUps } from '../../weather/passage/weatherGrid';

/** A current: its speed in knots, and the direction towards which the water flows. */
export interface CurrentSample {
  speed: number;
  direction: number;
  source: 'tidal' | 'grid' | 'forecast' | 'pilot_chart' | 'none';
}

/** Still water, also where the current is unknown. */
export const NO_CURRENT: CurrentSample = { speed: 0, direction: 0, source: 'none' };

/** Weaker currents are ignored. */
const MIN_KN = 0.05;

/** Looks up the current at a place and time; null where the source has none. */
export type CurrentSource = (lat: number, lng: number, timeMs: number) => CurrentSample | null;

/**
 * Returns the current from the first source that has one. Sources describe the same water, so they aren't added up. The router has
 * only one, the weather grid. Near a station, `conditionsInStream` then replaces its current by the tidal stream.
 */
export function currentAtNode(
  sources: readonly CurrentSource[],
  lat: number,
  lng: number,
  timeMs: number,
): CurrentSample {
  for (const source of sources) {
    const current = source(lat, lng, timeMs);
    if (current && current.speed > MIN_KN) return current;
  }
  return NO_CURRENT;
}

/** The currents of a weather grid, as the only source for `currentAtNode`. */
export const gridCurrents = ({ getCurrentAt }: Pick<WeatherLookUps, 'getCurrentAt'>): CurrentSource[] => [
  (lat, lng, timeMs) => {
    const current = getCurrentAt(lat, lng, timeMs);
    return current && { speed: current.velocity, direction: current.direction, source: 'grid' };
  },
];
