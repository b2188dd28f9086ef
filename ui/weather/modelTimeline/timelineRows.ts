import * as v from 'valibot';
import { FORECAST_PATH, MARINE_PATH, pathAt } from '../../../common/pointForecastRequests';
import type { LatLng } from '../../../common/sphere';
import { utcMs } from '../../../common/utcTime';
import { HourlyResponse, seriesOf } from '../../core/net/hourlyResponse';
import type { ModelComparison } from '../models/modelComparison';
import type { WaveEnsemble } from '../models/waveModels';

/** Hourly values; null where there is none. */
type Hours = readonly (number | null)[];

export interface TimelineRow {
  /** The model; null if the service doesn't say which of the requested models it is. */
  id: string | null;
  /** Wind or current in knots, or wave height in metres. */
  primary: Hours;
  /** Gusts in knots, or wave period in seconds. */
  secondary?: Hours;
  /** Direction of movement in degrees. */
  towards: Hours;
}

/** The table of the timeline that compares weather models: its hours, and a row for each model. */
export interface TimelineRows {
  /** Epoch milliseconds, one an hour. */
  times: readonly number[];
  rows: readonly TimelineRow[];
}

const weekPath = (path: string, place: LatLng, variables: string) =>
  pathAt(path, place, `hourly=${variables}&wind_speed_unit=kn&forecast_days=7`);

/** A row for each model, in the order of `active`. */
export function windRows({ times, models }: ModelComparison, active: readonly string[]): TimelineRows {
  const rows = models.map(
    (model): TimelineRow => ({
      id: model.modelId ?? (active.length === 1 ? (active[0] as string) : null),
      primary: model.windSpeed,
      secondary: model.windGust,
      towards: model.windDir.map((from) => (from === null ? null : from + 180)),
    }),
  );
  const rank = ({ id }: TimelineRow) => (id === null ? 0 : active.indexOf(id));
  return { times, rows: rows.sort((a, b) => rank(a) - rank(b)) };
}

/** A row for each wave model. */
export const waveRows = ({ times, models }: WaveEnsemble): TimelineRows => ({
  times,
  rows: models.map(({ id, height, period, direction }) => ({
    id,
    primary: height,
    secondary: period,
    towards: direction.map((from) => (from === null ? null : from + 180)),
  })),
});

const SPEED = 'ocean_current_velocity';
const TOWARDS = 'ocean_current_direction';

/** Request for the currents of a place. */
export const currentsPath = (place: LatLng) => weekPath(MARINE_PATH, place, `${SPEED},${TOWARDS}`);

/** Parses the service's currents; null if it has none for the place. */
export const CurrentRows = v.pipe(
  HourlyResponse,
  v.transform((hourly): TimelineRows | null => {
    const primary = seriesOf(hourly, SPEED as string);
    const row = { id: 'Open-Meteo', primary, towards: seriesOf(hourly, TOWARDS as string) };
    return primary.every((speed) => speed === null) ? null : { times: hourly.time.map(utcMs), rows: [row] };
  }),
);

/** WMO weather codes by the hour's time in epoch milliseconds. */
export type Skies = ReadonlyMap<number, { code: number; isDay: boolean }>;

/** Request for the weather codes of a place. */
export const skiesPath = (place: LatLng) => weekPath(FORECAST_PATH, place, 'weather_code,is_day');

/** Parses the answer to `skiesPath`. */
export const SkyAnswer = v.pipe(
  HourlyResponse,
  v.transform((hourly): Skies => {
    const codes = seriesOf(hourly, 'weather_code');
    const days = seriesOf(hourly, 'is_day');
    return new Map(
      hourly.time.flatMap((time, i) => {
        const code = codes[i];
        return code == null ? [] : [[utcMs(time), { code, isDay: days[i] !== 0 }] as const];
      }),
    );
  }),
);
