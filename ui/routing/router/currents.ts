import type { WeatherLookUps } from '../../weather/passage/weatherGrid';

/** Knots, and the direction that the water sets towards. */
export interface CurrentSample {
  speed: number;
  direction: number;
  source: 'tidal' | 'grid' | 'forecast' | 'pilot_chart' | 'none';
}

const NO_CURRENT: CurrentSample = { speed: 0, direction: 0, source: 'none' };

/** Knots. Less carries nobody. */
const LEAST_KN = 0.05;

/** A place where currents are known besides the weather grid. */
export type CurrentSource = (lat: number, lng: number, timeMs: number) => CurrentSample | null;

/** The current at a place from the best source that knows one. They all tell of the same water, so none is added up. */
export function currentAtNode(
  sources: readonly CurrentSource[],
  lat: number,
  lng: number,
  timeMs: number,
): CurrentSample {
  for (const source of sources) {
    const found = source(lat, lng, timeMs);
    if (found && found.speed > LEAST_KN) return found;
  }
  return NO_CURRENT;
}

export const gridCurrents = ({ getCurrentAt }: Pick<WeatherLookUps, 'getCurrentAt'>): CurrentSource[] => [
  (lat, lng, timeMs) => {
    const current = getCurrentAt(lat, lng, timeMs);
    return current && { speed: current.velocity, direction: current.direction, source: 'grid' };
  },
];
