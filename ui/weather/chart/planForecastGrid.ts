import { type MarineSeries, WEATHER_SERIES } from '../../../common/pointForecastRequests';
import type { Box, LatLng } from '../../../common/sphere';
import { gridPointsInBounds } from '../../core/net/gridPoints';
import type { LandTest } from '../../geo/land/landTest';

/** Up to ten of each cost one unit a point. */
export const GRID_SERIES = {
  weather: WEATHER_SERIES,
  marine: [
    'wave_height',
    'wave_direction',
    'wave_period',
    'wave_peak_period',
    'wind_wave_height',
    'wind_wave_direction',
    'wind_wave_period',
    'swell_wave_height',
    'swell_wave_direction',
    'swell_wave_period',
  ] satisfies MarineSeries[],
};

/** The service gives 600 units a minute and 10,000 a day. */
const MOST_UNITS = 500;
const UNITS_PER_POINT = 2;

/** Degrees between the points of a grid, widest first. */
const STEPS = [20, 15, 12, 10, 8, 6, 5, 4, 3, 2, 1, 0.5, 0.25, 0.15, 0.1, 0.05];

/** At least eight steps across the shorter side. */
export function forecastGridStep({ south, west, north, east }: Box): number {
  const widest = Math.min(north - south, east - west) / 8;
  return STEPS.find((step) => step <= widest) ?? 0.05;
}

export interface GridPlan {
  stepDeg: number;
  points: LatLng[];
}

/**
 * The points at sea in an area, as close as the weather service's limits let them be, and one step around it where
 * they let that, too.
 */
export function planForecastGrid(area: Box, isLand: LandTest): GridPlan {
  const { south, west, north, east } = area;
  const steps = STEPS.slice(0, STEPS.indexOf(forecastGridStep(area)) + 1).reverse();
  for (const stepDeg of steps) {
    for (const margin of [stepDeg, 0]) {
      const points = gridPointsInBounds(south - margin, north + margin, west - margin, east + margin, stepDeg)
        .filter(([lat, lng]) => !isLand(lat, lng))
        .map(([lat, lng]) => ({ lat, lng }));
      if (points.length * UNITS_PER_POINT <= MOST_UNITS) return { stepDeg, points };
    }
  }
  return { stepDeg: 0, points: [] };
}
