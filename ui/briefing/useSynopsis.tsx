/*
 * Builds a snapshot of the highs, lows and fronts near the start of a passage and keeps it in
 * React state. An effect picks a pressure field from the weather on hand, waits for the land data,
 * and then has the snapshot built for the hour of departure. A change of weather, thresholds,
 * passage or route starts this again, and the previous snapshot stays in place until the new
 * result arrives.
 */
import { useEffect, useState } from 'react';
import { isLand } from '../../common/land/landTest';
import { boxContains } from '../../common/sphere';
import { HOUR_MS } from '../../common/utcTime';
import { asyncEffect } from '../core/asyncEffect';
import { momentOfHour } from '../core/session/useShown';
import { ensureLandLoaded } from '../geo/land/loadLand';
import type { Passage } from '../routing/passage/simulatePassage';
import { useAlertThresholds } from '../weather/alertThresholds';
import { useLoadedWeatherForWarnings, useWeatherAtForWarnings } from '../weather/at/useWeatherAt';
import { allowsAllClear, type LoadedWeather } from '../weather/at/weatherAt';
import { gribToWeatherGrid } from '../weather/passage/gribWeatherGrid';
import type { WeatherGrid } from '../weather/passage/weatherGrid';
import {
  buildSynopticSnapshot,
  type RouteContext,
  type SynopticSnapshot,
} from '../weather/pressure/synopticSnapshot';

type PressureField = { weather: WeatherGrid; source: SynopticSnapshot['source'] };

/**
 * Forecast of the pressure around the start of the passage, from a downloaded area or else from the sailor's file. Null
 * without one that is less than a day old.
 */
async function pressureFieldAround(
  { areas, file }: LoadedWeather,
  { moments, departureMs }: Passage,
  nowMs: number,
): Promise<PressureField | null> {
  const [start] = moments;
  if (!start) return null;
  const isNew = (fetchedAt: number) => allowsAllClear({ fetchedAt }, nowMs);
  // Takes the first area that passes every test, not the newest one. An area without a time range
  // counts as ending at 0, so it is passed over for any present-day departure.
  const area = areas.find(
    ({ grid, fetchedAt }) =>
      isNew(fetchedAt) &&
      grid.series.pressure &&
      boxContains(grid.bounds, start.lat, start.lng) &&
      departureMs < (grid.timeRange?.endMs ?? 0),
  );
  if (area) return { weather: area.grid, source: 'forecast' };
  // A file counts only if the pressure at the first moment was itself taken from a file, because
  // that value carries the fetch time by which the age is judged.
  const isFileNew =
    start.weather.pressure?.source === 'file' && allowsAllClear(start.weather.pressure, nowMs);
  const grid = file && isFileNew ? await gribToWeatherGrid(file, [start], departureMs) : null;
  return grid && { weather: grid, source: 'grib' };
}

/** Highs, lows and fronts around the start of the passage at departure. Null without a forecast for that area. */
export function useSynopsis(passage: Passage | null, route: RouteContext | null): SynopticSnapshot | null {
  const onHand = useLoadedWeatherForWarnings();
  const weatherAt = useWeatherAtForWarnings();
  const limits = useAlertThresholds((s) => s.thresholds);
  const [snapshot, setSnapshot] = useState<SynopticSnapshot | null>(null);
  useEffect(() => {
    const buildSnapshot = async () => {
      const field = passage && (await pressureFieldAround(onHand, passage, Date.now()));
      if (!field) return null;
      // Awaited before the build, since `isAtSea` asks the land test.
      await ensureLandLoaded();
      // Rounds down to the full hour: a departure at 14:40 UTC gives the moment of 14:00.
      const moment = momentOfHour(Math.floor(passage.departureMs / HOUR_MS) * HOUR_MS);
      const isAtSea = (lat: number, lng: number) => !isLand(lat, lng);
      return buildSynopticSnapshot({ ...field, moment, isAtSea, weatherAt, limits, route });
    };
    return asyncEffect(async (signal) => {
      const newSnapshot = await buildSnapshot();
      // Builds can overlap and end in a different order, so an aborted one must not overwrite the
      // result of its successor.
      if (!signal.aborted) setSnapshot(newSnapshot);
    });
  }, [onHand, weatherAt, limits, passage, route]);
  return snapshot;
}
