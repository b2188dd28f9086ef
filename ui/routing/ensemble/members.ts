import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import { loadClimatology } from '../../geo/climate/climatology';
import { ensemblesIn, memberNumbers } from '../../weather/ensemble/ensembleForecast';
import { memberWeather } from '../../weather/ensemble/memberWeather';
import { fetchMemberWinds } from '../../weather/ensemble/memberWinds';
import type { GribFile } from '../../weather/grib/decode/gribFile';
import { withClimateCurrents } from '../../weather/passage/climateCurrents';
import { coversRoute, gribToWeatherGrid } from '../../weather/passage/gribWeatherGrid';
import type { PreparedPassage } from '../preparePassage';
import type { Members } from './computeEnsembleRoutes';

/** The ensemble model that is fetched from the forecast service. */
export const ENSEMBLE_MODEL = 'ecmwf_ifs025';
const MAX_DAYS = 15;
/** Margins for the number of days to fetch, because in some members the passage takes longer than in the forecast. */
const DURATION_FACTOR = 1.5;
const EXTRA_HOURS = 24;

/** The members of the sailor's ensemble file. */
async function membersOfFile(file: GribFile, { task }: PreparedPassage): Promise<Members> {
  const numbers = memberNumbers(file);
  const departure = task.config.departureTime.getTime();
  const climatology = await loadClimatology();
  return {
    modelId: 'grib_ensemble',
    forecastAt: file.fetchedAt ?? Math.max(...file.timeSteps.map(({ referenceTime }) => referenceTime)),
    count: numbers.length,
    async weatherOf(member) {
      const timeSteps = file.timeSteps.filter((step) => step.member === numbers[member]);
      const grid = await gribToWeatherGrid({ ...file, timeSteps }, task.legs.flat(2), departure);
      return grid && withClimateCurrents(grid, climatology);
    },
  };
}

/**
 * The members of the sailor's ensemble file if the passage was computed with it, otherwise those of the forecast
 * service. Throws a `TextError` if they can't be fetched.
 */
export async function membersFor(
  passage: PreparedPassage,
  gribFile: GribFile | null,
  hours: number,
  signal: AbortSignal,
  onProgress: (done: number, total: number, isWaiting: boolean) => void,
): Promise<Members> {
  const { weather, task } = passage;
  const ensembleFile = ensemblesIn(gribFile).find((file) => coversRoute(file, task.legs.flat(2)));
  if (ensembleFile && weather.source === 'grib') return membersOfFile(ensembleFile, passage);
  const midnight = Math.floor(Date.now() / DAY_MS) * DAY_MS;
  const end = task.config.departureTime.getTime() + (DURATION_FACTOR * hours + EXTRA_HOURS) * HOUR_MS;
  const days = Math.min(MAX_DAYS, Math.ceil((end - midnight) / DAY_MS));
  const options = { modelId: ENSEMBLE_MODEL, days };
  const winds = await fetchMemberWinds(weather.grid.bounds, options, signal, onProgress);
  return {
    modelId: ENSEMBLE_MODEL,
    forecastAt: winds.fetchedAt,
    count: winds.count,
    weatherOf: memberWeather(
      winds,
      weather.grid,
      weather.grid.part ?? (weather.source === 'grib' ? weather.grid : undefined),
    ),
  };
}
