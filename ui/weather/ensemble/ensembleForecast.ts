import * as v from 'valibot';
import { foldLongitude, type LatLng } from '../../../common/sphere';
import { HOUR_MS, utcMs } from '../../../common/utcTime';
import { HourlyAnswer, seriesOf } from '../../core/net/hourlyAnswer';
import {
  type GribFile,
  type GribTimeStep,
  gribGustKn,
  gribNodeAt,
  gribStepValidTimeMs,
} from '../grib/decode/gribFile';
import { nearestGribColumn, nearestGribRow } from '../grib/decode/gribGrid';

/** The ensembles that the forecast service has. `members` is what each is known to have. */
export const ENSEMBLE_MODELS = [
  { id: 'gfs_seamless', name: 'GFS', provider: 'NOAA', color: '#60a5fa', members: 31 },
  { id: 'ecmwf_ifs025', name: 'ECMWF IFS', provider: 'ECMWF', color: '#f59e0b', members: 51 },
  { id: 'ecmwf_aifs025_ensemble', name: 'ECMWF AIFS', provider: 'ECMWF · AI', color: '#a78bfa', members: 51 },
  { id: 'icon_seamless', name: 'ICON', provider: 'DWD', color: '#34d399', members: 40 },
] as const;
export type EnsembleModel = (typeof ENSEMBLE_MODELS)[number];

/** By the service's names: knots, knots, hectopascals. */
const FIELDS = {
  windSpeed: 'wind_speed_10m',
  windGust: 'wind_gusts_10m',
  pressure: 'pressure_msl',
} as const;
export type EnsembleField = keyof typeof FIELDS;

/** One value a time; null where the member has none. */
type Member = Record<EnsembleField, (number | null)[]>;

/** What each run of an ensemble says of one place. */
export interface EnsembleForecast {
  /** Epoch milliseconds. */
  times: number[];
  /** The first is the control run. */
  members: Member[];
}

const DAYS = 7;

export const ensemblePath = ({ lat, lng }: LatLng, modelId: string) =>
  `/v1/ensemble?latitude=${lat.toFixed(4)}&longitude=${foldLongitude(lng).toFixed(4)}&models=${modelId}` +
  `&hourly=${Object.values(FIELDS).join()}&wind_speed_unit=kn&forecast_days=${DAYS}&timezone=UTC`;

/** What follows a variable's name for each member, in their order: nothing for the control run. */
export const memberSuffixes = (names: readonly string[]) =>
  names
    .flatMap((name) => {
      const member = name.startsWith(FIELDS.windSpeed) ? name.slice(FIELDS.windSpeed.length) : null;
      return member === '' || member?.startsWith('_member') ? [member] : [];
    })
    .sort();

/** Nothing where the service has no values, as in a model that doesn't reach so far. */
export const EnsembleAnswer = v.pipe(
  HourlyAnswer,
  v.transform((hourly): EnsembleForecast | null => {
    const members = memberSuffixes(Object.keys(hourly))
      .map((suffix) => ({
        windSpeed: seriesOf(hourly, FIELDS.windSpeed + suffix),
        windGust: seriesOf(hourly, FIELDS.windGust + suffix),
        pressure: seriesOf(hourly, FIELDS.pressure + suffix),
      }))
      .filter(({ windSpeed }) => windSpeed.some((speed) => speed !== null));
    return members.length > 1 ? { times: hourly.time.map(utcMs), members } : null;
  }),
);

export const memberNumbers = ({ timeSteps }: GribFile) =>
  [...new Set(timeSteps.flatMap(({ member }) => member ?? []))].sort((a, b) => a - b);

export const isEnsembleGrib = (file: GribFile | null): file is GribFile =>
  file !== null && memberNumbers(file).length > 1;

/** The members of a forecast file at a place; null where the file has no ensemble, or doesn't cover the place. */
export function ensembleFromGrib(file: GribFile, { lat, lng }: LatLng): EnsembleForecast | null {
  const numbers = memberNumbers(file);
  if (numbers.length < 2) return null;
  const times = [...new Set(file.timeSteps.map(gribStepValidTimeMs))].sort((a, b) => a - b);
  const steps = new Map<string, GribTimeStep>(
    file.timeSteps.map((step) => [`${step.member} ${gribStepValidTimeMs(step)}`, step]),
  );
  const members = numbers.map((member) => {
    const points = times.map((time) => {
      const step = steps.get(`${member} ${time}`);
      if (!step) return null;
      const row = nearestGribRow(step.grid, lat);
      const column = nearestGribColumn(step.grid, lng);
      return row === null || column === null ? null : gribNodeAt(step, row, column);
    });
    return {
      windSpeed: points.map((point) => point?.windSpeed ?? null),
      windGust: points.map((point) => (point && gribGustKn(point)) ?? null),
      pressure: points.map((point) => point?.pressure ?? null),
    };
  });
  const hasWind = members.some(({ windSpeed }) => windSpeed.some((speed) => speed !== null));
  return hasWind ? { times, members } : null;
}

/** How the members spread at one time. */
export interface EnsembleStatsRow {
  time: number;
  min: number;
  p10: number;
  p25: number;
  median: number;
  mean: number;
  p75: number;
  p90: number;
  max: number;
}

/** Between the two neighbours in a rising list. */
export function percentileOf(rising: readonly number[], percent: number): number {
  const rank = (percent / 100) * (rising.length - 1);
  const low = rising[Math.floor(rank)] as number;
  const high = rising[Math.ceil(rank)] as number;
  return low + (high - low) * (rank % 1);
}

/** For each time; null where most members have no value: the others don't speak for them. */
export function ensemblePercentiles(
  { times, members }: EnsembleForecast,
  field: EnsembleField,
): (EnsembleStatsRow | null)[] {
  return times.map((time, i) => {
    const rising = members.flatMap((member) => member[field][i] ?? []).sort((a, b) => a - b);
    if (rising.length < Math.max(1, members.length / 2)) return null;
    const at = (percent: number) => percentileOf(rising, percent);
    return {
      time,
      min: at(0),
      p10: at(10),
      p25: at(25),
      median: at(50),
      mean: rising.reduce((sum, value) => sum + value, 0) / rising.length,
      p75: at(75),
      p90: at(90),
      max: at(100),
    };
  });
}

/** Of so many hours the time when a member has the strongest wind or gust, or the lowest pressure: no gale is passed over. */
export function worstTimes(
  { times, members }: EnsembleForecast,
  field: EnsembleField,
  hours: number,
): number[] {
  const sign = field === 'pressure' ? -1 : 1;
  const worstOf = new Map<number, { index: number; value: number }>();
  for (const [index, time] of times.entries()) {
    const stretch = Math.floor(time / (hours * HOUR_MS));
    const value = Math.max(
      ...members.flatMap((member) => member[field][index] ?? []).map((known) => sign * known),
    );
    const worst = worstOf.get(stretch);
    if (!worst || value > worst.value) worstOf.set(stretch, { index, value });
  }
  return [...worstOf.values()].map(({ index }) => index);
}

/** A time for every three hours: enough for a drawing. */
export function thinEnsembleTimes(forecast: EnsembleForecast, field: EnsembleField): EnsembleForecast {
  const { times, members } = forecast;
  const kept = worstTimes(forecast, field, 3);
  const thin = <T>(values: readonly T[]) => kept.map((index) => values[index] as T);
  return {
    times: thin(times),
    members: members.map(({ windSpeed, windGust, pressure }) => ({
      windSpeed: thin(windSpeed),
      windGust: thin(windGust),
      pressure: thin(pressure),
    })),
  };
}
