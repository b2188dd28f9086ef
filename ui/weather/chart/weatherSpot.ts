import type { LatLng } from '../../../common/sphere';
import { utcDate, utcText } from '../../../common/utcTime';
import {
  type DailyMarine,
  type DailyWind,
  dailySeas,
  dailyWinds,
  dayAt,
  type ForecastPoint,
  type HourlyPoint,
  hourAt,
  hourlyPoints,
} from '../../core/net/forecastPoint';
import type { Hourly } from '../../core/net/hourlyAnswer';
import type { Shown } from '../../core/session/useShown';
import { AIR_SERIES, type ForecastArea, SEA_SERIES } from '../areas/forecastArea';
import type { GribField } from '../grib/decode/gribFile';
import { nodesOf } from '../passage/lattice';
import type { WeatherField, WeatherGrid } from '../passage/weatherGrid';
import type { ForecastViewMode } from './useForecastView';

/** The weather at one place on the chart, for the hour or the day that is shown. Null where nothing is known. */
export interface WeatherSpot extends LatLng {
  /** UTC: "2026-12-20T06:00" for an hour, "2026-12-20" for a day. */
  time: string;
  wind: WindOfHour | WindOfDay | null;
  /** With the change over three hours: of a day its largest fall. */
  pressure: { hPa: number; change3h: number | null } | null;
  /** Of the hour or the day, as `wind` is. */
  sea: DailyMarine | null;
  /** What a file says of the currents and the sea level, with waves or without. */
  water?: Pick<DailyMarine, 'oceanCurrentVelocity' | 'oceanCurrentDirection' | 'seaLevelHeight'>;
  /** Told in tooltips: "GRIB". Absent for the weather service. */
  source?: string;
  /** Worked out between places that have data. */
  faded?: boolean;
}

/** The field of a forecast file without which there is nothing to draw. */
export const SHOWN_FIELD = {
  wind: 'windU',
  pressure: 'pressure',
  waves: 'waveHeight',
} as const satisfies Record<ForecastViewMode, GribField>;

type WindOfHour = { span: 'hour' } & HourlyPoint;
type WindOfDay = { span: 'day' } & DailyWind;

type ShownTime = Pick<Shown, 'at' | 'span'>;

const textOf = ({ at, span }: ShownTime) => (span === 'day' ? utcDate(at) : utcText(at));

const TENDENCY_HOURS = 3;

const NAMES = Object.entries({ ...AIR_SERIES, ...SEA_SERIES }) as [WeatherField, string][];

const tenth = (value: number | undefined) =>
  value === undefined || Number.isNaN(value) ? null : Math.round(value * 10) / 10;

/** Some hours of a node, as the weather service gives them. */
function hoursOf(
  { times, rows, columns, series }: WeatherGrid,
  node: number,
  from: number,
  to: number,
): Hourly {
  const nodes = rows * columns;
  const time = [...times.subarray(Math.max(0, from), to)];
  const values = NAMES.flatMap(([field, name]) => {
    const data = series[field];
    return data ? [[name, time.map((_, i) => tenth(data[(Math.max(0, from) + i) * nodes + node]))]] : [];
  });
  return { ...Object.fromEntries(values), time: time.map(utcText) };
}

/** What an area's forecast says about a time, at each place at sea. */
export function spotsOf({ grid, atSea }: ForecastArea, { at, span }: ShownTime): WeatherSpot[] {
  const first = grid.times.indexOf(at);
  const time = textOf({ at, span });
  const places = nodesOf(grid);
  return atSea.map((node) => {
    const place = places[node] as LatLng;
    if (first < 0) return { ...place, time, wind: null, pressure: null, sea: null };
    const shown = hoursOf(grid, node, first, first + (span === 'day' ? 24 : 1));
    const wind =
      span === 'day' ? windOfDay(shown) : windOfHour(hoursOf(grid, node, first - TENDENCY_HOURS, first + 1));
    const [sea = null] = dailySeas(shown);
    return { ...place, time, wind, pressure: wind && pressureOf(wind), sea: sea?.waveHeight ? sea : null };
  });
}

function pressureOf(wind: WindOfHour | WindOfDay): WeatherSpot['pressure'] {
  const [hPa, change3h] =
    wind.span === 'hour'
      ? [wind.pressure, wind.pressureTendency3h]
      : [wind.avgPressure, wind.maxPressureDrop3h];
  return hPa === null ? null : { hPa, change3h };
}

function windOfDay(hourly: Hourly): WindOfDay | null {
  const [day] = dailyWinds(hourly);
  return day ? { span: 'day', ...day } : null;
}

/** The last of the hours, which the others lead up to. */
function windOfHour(hourly: Hourly): WindOfHour | null {
  const hour = hourlyPoints(hourly).find(({ time }) => time === hourly.time.at(-1));
  return hour ? { span: 'hour', ...hour } : null;
}

/** What the forecast of a single position says about a time; null where it doesn't reach that far. */
export function spotOfForecast(forecast: ForecastPoint, { at, span }: ShownTime): WeatherSpot | null {
  const { lat, lng } = forecast;
  const hour = span === 'hour' ? hourAt(forecast.hours, at) : null;
  const day = span === 'day' ? dayAt(forecast.days, at) : null;
  const wind = (hour && { span: 'hour' as const, ...hour }) ?? (day && { span: 'day' as const, ...day });
  if (!wind) return null;
  const time = textOf({ at, span });
  return { lat, lng, time, wind, pressure: pressureOf(wind), sea: dayAt(forecast.marine, at) };
}

/** Whether there is something to draw of it. */
export function knows({ wind, pressure, sea }: WeatherSpot, what: ForecastViewMode): boolean {
  return { wind, pressure, waves: sea }[what] !== null;
}

/** Knots, and degrees that the wind comes from. */
export function windOf({
  wind,
}: WeatherSpot): { speed: number; direction: number; gust: number | null } | null {
  if (!wind) return null;
  return wind.span === 'hour'
    ? { speed: wind.windSpeed, direction: wind.windDir, gust: wind.windGust }
    : { speed: wind.avgWindSpeed, direction: wind.avgWindDir, gust: wind.maxWindGust };
}
