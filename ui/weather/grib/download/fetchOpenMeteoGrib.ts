import { isLand, isLandReady, type LandTest } from '../../../../common/land/landTest';
import type { Box } from '../../../../common/sphere';
import { errorMessage, TextError } from '../../../core/i18n/textError';
import { defineTexts } from '../../../core/i18n/texts';
import { FORECAST_FRESH_MS, isWithin } from '../../../core/net/forecastAge';
import { fetchManyPoints, type ManyPointsProgress, type PointSeries } from '../../../core/net/manyPoints';
import { service } from '../../../core/net/services';
import { reportProblem, useProblems } from '../../../core/store/problems';
import { ensureLandLoaded } from '../../../geo/land/loadLand';
import { SERVICE_MODEL } from '../../at/weatherAge';
import type { GribFile } from '../decode/gribFile';
import {
  buildOpenMeteoGrib,
  OPEN_METEO_MARINE,
  OPEN_METEO_WEATHER,
  openMeteoGridPoints,
  openMeteoGridResolution,
} from './openMeteoGrid';

export const openMeteoGrib = defineTexts({
  nothing: ['No weather data returned from Open-Meteo', 'Open-Meteo n’a renvoyé aucune donnée météo'],
  noWaves: [
    'The forecast for the area has no waves and currents, because the marine service failed: {{message}}',
    'La prévision de la zone est sans vagues ni courants, car le service marin n’a pas répondu : {{message}}',
  ],
});

const OPEN_METEO_GRIB_TTL_MS = FORECAST_FRESH_MS;
const MAX_DAYS = 16;
/** The marine service forecasts fewer days. */
const MAX_MARINE_DAYS = 8;

export interface OpenMeteoGribOptions {
  /** The services' names of models. By default they choose the best one for each place. */
  weatherModel?: string;
  marineModel?: string;
  forecastDays?: number;
  filename?: string;
  /** `waitsUntilMs` is set while the download pauses because the service's limit per minute is reached. */
  onProgress?(pointsDone: number, pointsTotal: number, waitsUntilMs?: number): void;
}

/** Cache with a single entry, the last complete file: several views offer the same download. */
let lastFetch: { key: string; grib: GribFile; fetchedAt: number } | null = null;

/** Without land data no node counts as land, so inland points are fetched too. */
const landTest = (): LandTest => (isLandReady() ? isLand : () => false);

/** Estimates a download: the number of points and requests, and the degrees between nodes. */
export function describeOpenMeteoGrid(bounds: Box) {
  const points = openMeteoGridPoints(bounds, landTest()).length;
  const batches = Math.ceil(points / (service('openMeteo').pointsAtATime ?? 1));
  return { points, resolution: openMeteoGridResolution(bounds), requests: 2 * batches };
}

/**
 * Fetches an area's forecast from Open-Meteo as a `GribFile`. The last complete file is cached for three hours. If the marine
 * service fails the file has no waves and currents, which is reported to the sailor.
 */
export async function fetchOpenMeteoGrib(
  bounds: Box,
  signal?: AbortSignal,
  options: OpenMeteoGribOptions = {},
): Promise<GribFile> {
  const { weatherModel, marineModel, onProgress, filename = 'Open-Meteo (auto)' } = options;
  const days = Math.min(MAX_DAYS, Math.max(1, options.forecastDays ?? 7));
  const { south, north, west, east } = bounds;
  const key = [south, north, west, east, weatherModel ?? 'auto', marineModel ?? 'auto', days].join('|');
  if (lastFetch?.key === key && isWithin(OPEN_METEO_GRIB_TTL_MS, lastFetch.fetchedAt)) return lastFetch.grib;

  await ensureLandLoaded().catch((error) => console.warn('[open-meteo-grib] no land test', error));
  const isAshore = landTest();
  const points = openMeteoGridPoints(bounds, isAshore);
  if (points.length === 0) throw new Error('No grid points in bounds');
  const report =
    (donePoints: number) =>
    ({ done, waitsUntilMs }: ManyPointsProgress) =>
      onProgress?.(donePoints + done, 2 * points.length, waitsUntilMs);
  const weather = await fetchManyPoints(
    points,
    { weather: OPEN_METEO_WEATHER, days, models: weatherModel ? [weatherModel] : [] },
    signal,
    report(0),
  );
  const marineRequest = {
    marine: OPEN_METEO_MARINE,
    days: Math.min(days, MAX_MARINE_DAYS),
    marineModels: marineModel ? [marineModel] : [],
  };
  const marine = await fetchManyPoints(points, marineRequest, signal, report(points.length)).catch(
    (error): PointSeries[] | null => {
      if (signal?.aborted) throw error;
      reportProblem({
        id: 'grib-marine',
        text: openMeteoGrib.noWaves,
        values: { message: errorMessage(error) },
      });
      return null;
    },
  );
  const grib = await buildOpenMeteoGrib(weather, marine, bounds, filename, isAshore);
  signal?.throwIfAborted();
  if (grib.timeSteps.length === 0) throw new TextError(openMeteoGrib.nothing);
  for (const step of grib.timeSteps) step.model = weatherModel ?? SERVICE_MODEL;
  if (marine) {
    lastFetch = { key, grib, fetchedAt: Date.now() };
    useProblems.getState().putAway('grib-marine');
  }
  return grib;
}
