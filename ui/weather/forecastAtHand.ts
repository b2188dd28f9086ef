/*
 * Answers a position's forecast from weather that is already loaded. The GRIB file is tried first
 * and the area's grid second, and both candidates go through `fromToday` before they count. A
 * source that yields nothing gives way to the next, so the result is null when neither serves, and
 * `from` tells the caller which one did.
 */
import { haversineNm, longitudeDifference } from '../../common/sphere';
import { utcText } from '../../common/utcTime';
import {
  dailySeas,
  dailyWinds,
  type ForecastPoint,
  fromToday,
  hourlyPoints,
} from '../core/net/forecastPoint';
import type { Hourly } from '../core/net/hourlyAnswer';
import type { PointSeries } from '../core/net/manyPoints';
import type { ForecastGrid } from './chart/keptForecast';
import type { GribFile } from './grib/decode/gribFile';
import { gribToPointForecast } from './grib/files/gribToPointForecast';

export interface ForecastAtHand {
  forecast: ForecastPoint;
  from: 'file' | 'area';
}

const hourlyOf = ({ times, values }: PointSeries): Hourly => ({ ...values, time: times.map(utcText) });

/** The forecast of the nearest point of an area; null where none is within one step. */
function forecastInGrid({ points, stepDeg }: ForecastGrid, lat: number, lng: number): ForecastPoint | null {
  // The reach is a square of one step to each side, borders included: with `stepDeg` 0.5, a point
  // at latitude 50 serves 50.5 but not 50.6.
  const near = points.filter(
    (point) =>
      Math.abs(point.lat - lat) <= stepDeg && Math.abs(longitudeDifference(point.lng, lng)) <= stepDeg,
  );
  const distances = near.map((point) => haversineNm(point.lat, point.lng, lat, lng));
  // With no point near, `Math.min()` gives Infinity, `indexOf` gives -1 and the lookup gives
  // undefined, which the next line turns into null.
  const nearest = near[distances.indexOf(Math.min(...distances))];
  if (!nearest) return null;
  const air = hourlyOf(nearest.air);
  const hours = hourlyPoints(air);
  const marine = nearest.sea ? dailySeas(hourlyOf(nearest.sea)) : [];
  // The result carries the position asked for, not that of the grid point.
  return { lat, lng, days: dailyWinds(air), marine, hours, fetchedAt: nearest.air.fetchedAt };
}

/** What is on the chart serves for a position when the weather service gives nothing: at sea it seldom does. */
export function forecastAtHand(
  { gribFile, grid }: { gribFile: GribFile | null; grid: ForecastGrid | null },
  lat: number,
  lng: number,
  nowMs: number,
): ForecastAtHand | null {
  const inFile = gribFile && gribToPointForecast(gribFile, lat, lng);
  const fromFile = inFile && fromToday(inFile, nowMs);
  if (fromFile) return { forecast: fromFile, from: 'file' };
  const inArea = grid && forecastInGrid(grid, lat, lng);
  const fromArea = inArea && fromToday(inArea, nowMs);
  return fromArea && { forecast: fromArea, from: 'area' };
}
