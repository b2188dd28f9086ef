import * as v from 'valibot';
import { foldLongitude, type LatLng } from '../../../common/sphere';
import { HOUR_MS, utcMs } from '../../../common/utcTime';
import { HourlyResponse, seriesOf } from '../../core/net/hourlyResponse';
import {
  type GribFile,
  type GribTimeStep,
  gribGustKn,
  gribNodeAt,
  gribStepValidTimeMs,
} from '../grib/decode/gribFile';
import { nearestGribColumn, nearestGribRow } from '../grib/decode/gribGrid';

/** The forecast service's ensembles, with their number of members. */
export const ENSEMBLE_MODELS = [
  { id: 'gfs_seamless', name: 'GFS', provider: 'NOAA', color: '#60a5fa', members: 31 },
  { id: 'ecmwf_ifs025', name: 'ECMWF IFS', provider: 'ECMWF', color: '#f59e0b', members: 51 },
  { id: 'ecmwf_aifs025_ensemble', name: 'ECMWF AIFS', provider: 'ECMWF · AI', color: '#a78bfa', members: 51 },
  { id: 'icon_seamless', name: 'ICON', provider: 'DWD', color: '#34d399', members: 40 },
] as const;
export type EnsembleModel = (typeof ENSEMBLE_MODELS)[number];

/** The service's names of the fields. Speeds are in knots, pressures in hPa. */
const FIELDS = {
  windSpeed: 'wind_speed_10m',
  windGust: 'wind_gusts_10m',
  pressure: 'pressure_msl',
} as const;
export type EnsembleField = keyof typeof FIELDS;

/** The values of one member by time; null where it has none. */
type Member = Record<EnsembleField, (number | null)[]>;

/** The forecasts of all members of an ensemble for one place. */
export interface EnsembleForecast {
  /** Epoch milliseconds. */
  times: number[];
  /** The first is the control run. */
  members: Member[];
}

const DAYS = 7;

/** Request for all members of a model at one place. */
export const ensemblePath = ({ lat, lng }: LatLng, modelId: string) =>
  `/v1/ensemble?latitude=${lat.toFixed(4)}&longitude=${foldLongitude(lng).toFixed(4)}&models=${modelId}` +
  `&hourly=${Object.values(FIELDS).join()}&wind_speed_unit=kn&forecast_days=${DAYS}&timezone=UTC`;

/** The suffixes of the members' series, in order: "" for the control run, then "_member01" and so on. */
export const memberSuffixes = (names: readonly string[]) =>
  names
    .flatMap((name) => {
      const member = name.startsWith(FIELDS.windSpeed) ? name.slice(FIELDS.windSpeed.length) : null;
      return member === '' || member?.startsWith('_member') ? [member] : [];
    })
    .sort();

/** Parses the service's response; null without values, as for a place outside of a regional model. */
export const EnsembleAnswer = v.pipe(
  HourlyResponse,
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

/** The numbers of a file's ensemble members, sorted. */
export const memberNumbers = ({ timeSteps }: GribFile) =>
  [...new Set(timeSteps.flatMap(({ member }) => member ?? []))].sort((a, b) => a - b);

/** A file if it has an ensemble, or the files of a merge that have one, the newest run first. */
export const ensemblesIn = (file: GribFile | null): readonly GribFile[] =>
  (file?.mergedFrom ?? (file ? [file] : [])).filter((part) => memberNumbers(part).length > 1);

/** The ensemble of a GRIB file at a place; null if the file has none or doesn't cover the place. */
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

/** Statistics over the members at one time. */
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

/** A percentile of a sorted list, interpolated. */
export function percentileOf(sorted: readonly number[], percent: number): number {
  const rank = (percent / 100) * (sorted.length - 1);
  const low = sorted[Math.floor(rank)] as number;
  const high = sorted[Math.ceil(rank)] as number;
  return low + (high - low) * (rank % 1);
}

/** Statistics for each time; null where less than half of the members have a value. */
export function ensemblePercentiles(
  { times, members }: EnsembleForecast,
  field: EnsembleField,
): (EnsembleStatsRow | null)[] {
  return times.map((time, i) => {
    const sorted = members.flatMap((member) => member[field][i] ?? []).sort((a, b) => a - b);
    if (sorted.length < Math.max(1, members.length / 2)) return null;
    const percentile = (percent: number) => percentileOf(sorted, percent);
    return {
      time,
      min: percentile(0),
      p10: percentile(10),
      p25: percentile(25),
      median: percentile(50),
      mean: sorted.reduce((sum, value) => sum + value, 0) / sorted.length,
      p75: percentile(75),
      p90: percentile(90),
      max: percentile(100),
    };
  });
}

/**
 * Indices of the worst time in each period of `hours`: that with the highest value of any member or, for the pressure, the
 * lowest.
 */
export function worstTimes(
  { times, members }: EnsembleForecast,
  field: EnsembleField,
  hours: number,
): number[] {
  const sign = field === 'pressure' ? -1 : 1;
  const worstByPeriod = new Map<number, { index: number; value: number }>();
  for (const [index, time] of times.entries()) {
    const period = Math.floor(time / (hours * HOUR_MS));
    const value = Math.max(
      ...members.flatMap((member) => member[field][index] ?? []).map((memberValue) => sign * memberValue),
    );
    const worst = worstByPeriod.get(period);
    if (!worst || value > worst.value) worstByPeriod.set(period, { index, value });
  }
  return [...worstByPeriod.values()].map(({ index }) => index);
}

/** Thins a forecast to one time every three hours for a diagram, keeping the worst. */
export function thinEnsembleTimes(forecast: EnsembleForecast, field: EnsembleField): EnsembleForecast {
  const { times, members } = forecast;
  const keptIndices = worstTimes(forecast, field, 3);
  const thin = <T>(values: readonly T[]) => keptIndices.map((index) => values[index] as T);
  return {
    times: thin(times),
    members: members.map(({ windSpeed, windGust, pressure }) => ({
      windSpeed: thin(windSpeed),
      windGust: thin(windGust),
      pressure: thin(pressure),
    })),
  };
}
