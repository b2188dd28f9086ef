import * as v from 'valibot';
import { FORECAST_PATH, MARINE_PATH } from '../../../common/pointForecastRequests';
import { foldLongitude, type LatLng } from '../../../common/sphere';
import { utcMs } from '../../../common/utcTime';
import { HourlyAnswer, seriesOf } from '../../core/net/hourlyAnswer';
import type { ModelComparison } from '../models/modelComparison';
import type { WaveEnsemble } from '../models/waveModels';

/** One value an hour; null where there is none. */
type Hours = readonly (number | null)[];

export interface TimelineRow {
  /** A model; null where the service doesn't say which of several it is. */
  id: string | null;
  /** Knots; metres of waves. */
  primary: Hours;
  /** The gusts; the period of waves. */
  secondary?: Hours;
  /** Degrees that it goes towards. */
  towards: Hours;
}

export interface TimelineRows {
  /** Epoch milliseconds, one an hour. */
  times: readonly number[];
  rows: readonly TimelineRow[];
}

const pathOf = (path: string, { lat, lng }: LatLng, variables: string) =>
  `${path}?latitude=${lat.toFixed(3)}&longitude=${foldLongitude(lng).toFixed(3)}&hourly=${variables}` +
  '&wind_speed_unit=kn&forecast_days=7&timezone=UTC';

/** One row a model, in the sailor's order. */
export function windRows({ times, models }: ModelComparison, active: readonly string[]): TimelineRows {
  const rows = models.map(
    (model): TimelineRow => ({
      id: model.modelId ?? (active.length === 1 ? (active[0] as string) : null),
      primary: model.windSpeed,
      secondary: model.windGust,
      towards: model.windDir.map((from) => (from === null ? null : from + 180)),
    }),
  );
  const place = ({ id }: TimelineRow) => (id === null ? 0 : active.indexOf(id));
  return { times, rows: rows.sort((a, b) => place(a) - place(b)) };
}

/** One row a model. */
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

export const currentsPath = (at: LatLng) => pathOf(MARINE_PATH, at, `${SPEED},${TOWARDS}`);

/** Null where the service has no sea. */
export const CurrentRows = v.pipe(
  HourlyAnswer,
  v.transform((hourly): TimelineRows | null => {
    const primary = seriesOf(hourly, SPEED as string);
    const row = { id: 'Open-Meteo', primary, towards: seriesOf(hourly, TOWARDS as string) };
    return primary.every((speed) => speed === null) ? null : { times: hourly.time.map(utcMs), rows: [row] };
  }),
);

/** By hour, in epoch milliseconds. */
export type Skies = ReadonlyMap<number, { code: number; isDay: boolean }>;

export const skiesPath = (at: LatLng) => pathOf(FORECAST_PATH, at, 'weather_code,is_day');

export const SkyAnswer = v.pipe(
  HourlyAnswer,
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
