import type { LatLng } from '../../../common/sphere';
import { utcText } from '../../../common/utcTime';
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
import type { PointSeries } from '../../core/net/manyPoints';
import type { ChartTime } from './chartTime';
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
  /** Told in tooltips: "GRIB". Absent for the weather service. */
  source?: string;
  /** Worked out between places that have data. */
  faded?: boolean;
}

/** A file need not know gusts. */
type WindOfHour = { span: 'hour' } & Omit<HourlyPoint, 'windGust'> & { windGust: number | null };
type WindOfDay = { span: 'day' } & DailyWind;

/** The hours of one point of a grid: wind, pressure and rain, and the sea when the marine service gave it. */
export interface GridPoint extends LatLng {
  air: PointSeries;
  sea: PointSeries | null;
}

const TENDENCY_HOURS = 3;

/** The hours from a time on, with some before it; null when the series doesn't hold that time. */
function hoursFrom(series: PointSeries | null, startMs: number, hours: number, before = 0): Hourly | null {
  const first = series?.times.indexOf(startMs) ?? -1;
  if (!series || first < 0) return null;
  const cut = <T>(list: T[]) => list.slice(Math.max(0, first - before), first + hours);
  const values = Object.entries(series.values).map(([name, list]) => [name, cut(list)]);
  return { ...Object.fromEntries(values), time: cut(series.times).map(utcText) };
}

/** What a grid's point says about a time. */
export function spotOf({ lat, lng, air, sea }: GridPoint, { startMs, hours }: ChartTime): WeatherSpot {
  const waves = hoursFrom(sea, startMs, hours);
  const [shown = null] = waves ? dailySeas(waves) : [];
  const wind = hours === 24 ? windOfDay(air, startMs) : windOfHour(air, startMs);
  return {
    lat,
    lng,
    time: utcText(startMs).slice(0, hours === 24 ? 10 : undefined),
    wind,
    pressure: wind && pressureOf(wind),
    sea: shown?.waveHeight ? shown : null,
  };
}

function pressureOf(wind: WindOfHour | WindOfDay): WeatherSpot['pressure'] {
  const [hPa, change3h] =
    wind.span === 'hour'
      ? [wind.pressure, wind.pressureTendency3h]
      : [wind.avgPressure, wind.maxPressureDrop3h];
  return hPa === null ? null : { hPa, change3h };
}

function windOfDay(air: PointSeries, startMs: number): WindOfDay | null {
  const hourly = hoursFrom(air, startMs, 24);
  const day = hourly && dailyWinds(hourly)[0];
  return day ? { span: 'day', ...day } : null;
}

function windOfHour(air: PointSeries, startMs: number): WindOfHour | null {
  const hourly = hoursFrom(air, startMs, 1, TENDENCY_HOURS);
  const hour = hourly && hourlyPoints(hourly).find(({ time }) => time === utcText(startMs));
  return hour ? { span: 'hour', ...hour } : null;
}

/** What the forecast of a single position says about a time; null where it doesn't reach that far. */
export function spotOfForecast(forecast: ForecastPoint, { startMs, hours }: ChartTime): WeatherSpot | null {
  const { lat, lng } = forecast;
  const hour = hours === 1 ? hourAt(forecast.hours, startMs) : null;
  const day = hours === 24 ? dayAt(forecast.days, startMs) : null;
  const wind = (hour && { span: 'hour' as const, ...hour }) ?? (day && { span: 'day' as const, ...day });
  if (!wind) return null;
  const time = utcText(startMs).slice(0, hours === 24 ? 10 : undefined);
  return { lat, lng, time, wind, pressure: pressureOf(wind), sea: dayAt(forecast.marine, startMs) };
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
