import { directionOf, RAD } from '../../../common/angles';
import type { MarineSeries, WeatherSeries } from '../../../common/pointForecastRequests';
import { HOUR_MS, utcDate, utcMs } from '../../../common/utcTime';
import { type Hourly, seriesOf } from './hourlyResponse';

/** The weather of one day. Wind in knots, pressure in hPa. Null means that the forecast has no value, not that it is 0. */
export interface DailyWind {
  /** UTC, as "2026-12-20". */
  date: string;
  avgWindSpeed: number;
  maxWindSpeed: number;
  /** Degrees that the strongest wind comes from, below 360. */
  maxWindDir: number;
  maxWindGust: number | null;
  avgPressure: number | null;
  minPressure: number | null;
  /** The largest fall of pressure within three hours, in hPa: a negative number, or 0 if it didn't fall. */
  maxPressureDrop3h: number;
  /** The largest rise within three hours; 0 if it didn't rise. */
  maxPressureRise3h: number;
  avgCloudCover: number | null;
  totalPrecip: number | null;
}

/**
 * The sea on one day or in one hour. The values of a day are means, except the two that end in `Max`. Heights in metres, periods in
 * seconds, current in knots. Wave directions are those the waves come from, current directions those the water flows to.
 */
export interface DailyMarine {
  date: string;
  waveHeight: number | null;
  waveDirection: number | null;
  wavePeriod: number | null;
  wavePeakPeriod: number | null;
  windWaveHeight: number | null;
  windWaveDirection: number | null;
  windWavePeriod: number | null;
  swellHeight: number | null;
  swellDirection: number | null;
  swellPeriod: number | null;
  swellPeakPeriod: number | null;
  secondarySwellHeight: number | null;
  secondarySwellDirection: number | null;
  secondarySwellPeriod: number | null;
  seaSurfaceTemp: number | null;
  oceanCurrentVelocity: number | null;
  oceanCurrentDirection: number | null;
  seaLevelHeight: number | null;
  waveHeightMax: number | null;
  swellHeightMax: number | null;
}

/** The weather in one hour. Lists leave out hours without a wind value: find an hour by its time, not by its index. */
export interface HourlyPoint {
  /** UTC, as "2026-12-20T06:00". */
  time: string;
  windSpeed: number;
  windDir: number;
  windGust: number | null;
  pressure: number | null;
  /** Change of pressure over the last three hours; null if one of the two values is missing. */
  pressureTendency3h: number | null;
  cloudCover: number | null;
  precipitation: number | null;
}

/** The forecast for one position. */
export interface ForecastPoint {
  lat: number;
  lng: number;
  days: DailyWind[];
  /** Empty if the marine service has no data there. */
  marine: DailyMarine[];
  hours: HourlyPoint[];
  /** The hourly series of the marine service. */
  seaHours?: Hourly;
  /** When the weather service sent it, in epoch milliseconds. */
  fetchedAt: number;
  /** When the marine service sent its data, if not at the same time. */
  seaFetchedAt?: number;
  /** Some hours of wind or pressure were missing and have been interpolated. */
  isBridged?: boolean;
  /** The same for the waves. */
  isSeaBridged?: boolean;
}

/** When the marine service sent its part of the forecast, in epoch milliseconds. */
export const seaFetchedAt = ({ seaFetchedAt, fetchedAt }: ForecastPoint) => seaFetchedAt ?? fetchedAt;

/** Rounded to one decimal. Adding 0 turns -0 into 0. */
const tenth = (value: number) => Math.round(value * 10) / 10 + 0;
const withoutNulls = (values: readonly (number | null)[]) => values.filter((value) => value !== null);
const sum = (values: readonly number[]) => values.reduce((total, value) => total + value, 0);
const mean = (values: readonly number[]) => (values.length > 0 ? sum(values) / values.length : null);
const orNull = (value: number | null, round: (value: number) => number) =>
  value === null ? null : round(value);
const highest = (values: readonly number[]) => (values.length > 0 ? Math.max(...values) : null);

/** The circular mean in whole degrees: 5 for 355 and 15. Null without directions. */
export function meanDirection(directions: readonly number[]): number | null {
  if (directions.length === 0) return null;
  const east = sum(directions.map((direction) => Math.sin(direction * RAD)));
  const north = sum(directions.map((direction) => Math.cos(direction * RAD)));
  return Math.round(directionOf(east, north)) % 360;
}

/** The indices of each day's hours in the series, in the order of the days. */
function hoursByDay(hourly: Hourly): [date: string, hours: number[]][] {
  const days = new Map<string, number[]>();
  hourly.time.forEach((time, i) => {
    const date = time.slice(0, 10);
    days.set(date, [...(days.get(date) ?? []), i]);
  });
  return [...days];
}

/** The series of the weather service, null where an hour has no value. */
function weatherSeries(hourly: Hourly) {
  const series = (name: WeatherSeries) => seriesOf(hourly, name);
  return {
    speed: series('windspeed_10m'),
    direction: series('winddirection_10m'),
    gust: series('windgusts_10m'),
    pressure: series('pressure_msl'),
    cloud: series('cloudcover'),
    rain: series('precipitation'),
  };
}

/** Summarises the weather of each day. Days without any wind value are left out. */
export function dailyWinds(hourly: Hourly): DailyWind[] {
  const { speed, direction, gust, pressure, cloud, rain } = weatherSeries(hourly);
  return hoursByDay(hourly).flatMap(([date, hoursOfDay]): DailyWind[] => {
    const hours = hoursOfDay.filter((i) => speed[i] != null && direction[i] != null);
    const values = (series: (number | null)[]) => withoutNulls(hours.map((i) => series[i] ?? null));
    const speeds = values(speed);
    if (speeds.length === 0) return [];
    const gusts = values(gust);
    const pressures = values(pressure);
    const changes = hours.flatMap((i) => {
      const now = pressure[i];
      const before = hours.includes(i - 3) ? pressure[i - 3] : null;
      return now == null || before == null ? [] : [now - before];
    });
    return [
      {
        date,
        avgWindSpeed: tenth(mean(speeds) as number),
        maxWindSpeed: tenth(Math.max(...speeds)),
        maxWindDir: Math.round(values(direction)[speeds.indexOf(Math.max(...speeds))] as number) % 360,
        maxWindGust: gusts.length > 0 ? tenth(Math.max(...speeds, ...gusts)) : null,
        avgPressure: orNull(mean(pressures), tenth),
        minPressure: pressures.length > 0 ? tenth(Math.min(...pressures)) : null,
        maxPressureDrop3h: tenth(Math.min(0, ...changes)),
        maxPressureRise3h: tenth(Math.max(0, ...changes)),
        avgCloudCover: orNull(mean(values(cloud)), Math.round),
        totalPrecip: orNull(values(rain).length > 0 ? sum(values(rain)) : null, tenth),
      },
    ];
  });
}

/** Reads one value for each series, from one hour or from all hours of a day. */
interface SeaReader {
  average(name: MarineSeries): number | null;
  direction(name: MarineSeries): number | null;
  highest(name: MarineSeries): number | null;
}

function readSea(date: string, { average, direction, highest }: SeaReader): DailyMarine {
  return {
    date,
    waveHeight: average('wave_height'),
    waveDirection: direction('wave_direction'),
    wavePeriod: average('wave_period'),
    wavePeakPeriod: average('wave_peak_period'),
    windWaveHeight: average('wind_wave_height'),
    windWaveDirection: direction('wind_wave_direction'),
    windWavePeriod: average('wind_wave_period'),
    swellHeight: average('swell_wave_height'),
    swellDirection: direction('swell_wave_direction'),
    swellPeriod: average('swell_wave_period'),
    swellPeakPeriod: average('swell_wave_peak_period'),
    secondarySwellHeight: average('secondary_swell_wave_height'),
    secondarySwellDirection: direction('secondary_swell_wave_direction'),
    secondarySwellPeriod: average('secondary_swell_wave_period'),
    seaSurfaceTemp: average('sea_surface_temperature'),
    oceanCurrentVelocity: average('ocean_current_velocity'),
    oceanCurrentDirection: direction('ocean_current_direction'),
    seaLevelHeight: average('sea_level_height_msl'),
    waveHeightMax: highest('wave_height'),
    swellHeightMax: highest('swell_wave_height'),
  };
}

/** Summarises the sea of each day. */
export function dailySeas(hourly: Hourly): DailyMarine[] {
  return hoursByDay(hourly).map(([date, hours]) => {
    const values = (name: MarineSeries) => {
      const series = seriesOf(hourly, name);
      return withoutNulls(hours.map((i) => series[i] ?? null));
    };
    return readSea(date, {
      average: (name) => orNull(mean(values(name)), tenth),
      direction: (name) => meanDirection(values(name)),
      highest: (name) => orNull(highest(values(name)), tenth),
    });
  });
}

/** The weather hour by hour. Hours without a wind value are left out. */
export function hourlyPoints(hourly: Hourly): HourlyPoint[] {
  const { speed, direction, gust, pressure, cloud, rain } = weatherSeries(hourly);
  return hourly.time.flatMap((time, i): HourlyPoint[] => {
    const windSpeed = speed[i];
    const windDir = direction[i];
    if (windSpeed == null || windDir == null) return [];
    const now = pressure[i] ?? null;
    const before = pressure[i - 3] ?? null;
    return [
      {
        time,
        windSpeed,
        windDir,
        windGust: gust[i] ?? null,
        pressure: now,
        pressureTendency3h: now === null || before === null ? null : tenth(now - before),
        cloudCover: cloud[i] ?? null,
        precipitation: rain[i] ?? null,
      },
    ];
  });
}

/** The forecast without the days that have passed since it was made; null when none is left. */
export function fromToday(forecast: ForecastPoint, nowMs: number): ForecastPoint | null {
  const today = utcDate(nowMs);
  const hours = forecast.hours.filter(({ time }) => time >= today);
  if (hours.length === 0) return null;
  const isAhead = ({ date }: { date: string }) => date >= today;
  return { ...forecast, hours, days: forecast.days.filter(isAhead), marine: forecast.marine.filter(isAhead) };
}

/** Finds the index of an hour in a list. Cached for each list, because a route's weather is looked up thousands of times. */
const hourFinders = new WeakMap<object, (hour: number) => number | undefined>();

function hourFinder(times: readonly string[]): (hour: number) => number | undefined {
  const hourOf = (time = '') => Math.floor(utcMs(time) / HOUR_MS);
  const first = hourOf(times[0]);
  if (hourOf(times.at(-1)) - first === times.length - 1) return (hour) => hour - first; // no hour is missing
  const indices = new Map(times.map((time, i) => [hourOf(time), i]));
  return (hour) => indices.get(hour);
}

/** Index of the entry for the hour that contains a time; -1 without one. */
function indexOfHour<T>(list: readonly T[], timeOf: (entry: T) => string, timeMs: number): number {
  let findHour = hourFinders.get(list);
  if (!findHour) {
    findHour = hourFinder(list.map(timeOf));
    hourFinders.set(list, findHour);
  }
  return findHour(Math.floor(timeMs / HOUR_MS)) ?? -1;
}

/** The weather in the hour that contains a time; null if the forecast has none. */
export const hourAt = (hours: readonly HourlyPoint[], timeMs: number): HourlyPoint | null =>
  hours[indexOfHour(hours, ({ time }) => time, timeMs)] ?? null;

/** The entry of `days` or `marine` for the UTC day that contains a time. */
export function dayAt<T extends { date: string }>(days: readonly T[], timeMs: number): T | null {
  return days.find(({ date }) => date === utcDate(timeMs)) ?? null;
}

const indexOfSeaHour = ({ seaHours }: ForecastPoint, timeMs: number) =>
  seaHours ? indexOfHour(seaHours.time, (time) => time, timeMs) : -1;

/** The sea in the hour that contains a time; null if the forecast has none. */
export function seaHourAt(point: ForecastPoint, timeMs: number): DailyMarine | null {
  const { seaHours } = point;
  const i = indexOfSeaHour(point, timeMs);
  const time = seaHours?.time[i];
  if (!seaHours || time === undefined) return null;
  const value = (name: MarineSeries) => (seaHours[name]?.[i] as number | null | undefined) ?? null;
  const rounded = (name: MarineSeries) => orNull(value(name), tenth);
  return readSea(time.slice(0, 10), {
    average: rounded,
    direction: (name) => orNull(value(name), (degrees) => Math.round(degrees) % 360),
    highest: rounded,
  });
}
