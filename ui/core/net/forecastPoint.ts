import { directionOf, RAD } from '../../../common/angles';
import type { MarineSeries, WeatherSeries } from '../../../common/pointForecastRequests';
import { HOUR_MS, utcDate, utcMs } from '../../../common/utcTime';
import { type Hourly, seriesOf } from './hourlyAnswer';

/** Wind in knots, pressure in hPa. Null where the forecast has no value: that is neither calm nor dry. */
export interface DailyWind {
  /** UTC, as "2026-12-20". */
  date: string;
  avgWindSpeed: number;
  /** Degrees that the wind comes from, below 360. */
  avgWindDir: number;
  maxWindSpeed: number;
  maxWindGust: number | null;
  avgPressure: number | null;
  minPressure: number | null;
  /** 0 or below. */
  maxPressureDrop3h: number;
  maxPressureRise3h: number;
  avgCloudCover: number | null;
  totalPrecip: number | null;
}

/** Heights in metres, periods in seconds, current in knots; waves come from, currents go towards. */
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

/** An hour without wind isn't in the list. Find hours by their time, not by their place. */
export interface HourlyPoint {
  /** UTC, as "2026-12-20T06:00". */
  time: string;
  windSpeed: number;
  windDir: number;
  windGust: number | null;
  pressure: number | null;
  /** Null also where the forecast holds no pressure of three hours before. */
  pressureTendency3h: number | null;
  cloudCover: number | null;
  precipitation: number | null;
}

/** The weather at one position from today on. */
export interface ForecastPoint {
  lat: number;
  lng: number;
  days: DailyWind[];
  /** Empty when the marine service gave nothing. */
  marine: DailyMarine[];
  hours: HourlyPoint[];
  /** The sea hour by hour, as the marine service gave it. */
  seaHours?: Hourly;
  /** When the service gave it: how old it is. */
  fetchedAt: number;
  /** When the marine service gave the sea, if not at the same time. */
  seaFetchedAt?: number;
  /** Hours were missing, and are taken from those around them. */
  isBridged?: boolean;
  isSeaBridged?: boolean;
}

export const seaFetchedAt = ({ seaFetchedAt, fetchedAt }: ForecastPoint) => seaFetchedAt ?? fetchedAt;

/** Without a negative zero. */
const tenth = (value: number) => Math.round(value * 10) / 10 + 0;
const present = (values: readonly (number | null)[]) => values.filter((value) => value !== null);
const sum = (values: readonly number[]) => values.reduce((total, value) => total + value, 0);
const mean = (values: readonly number[]) => (values.length > 0 ? sum(values) / values.length : null);
const orNull = (value: number | null, round: (value: number) => number) =>
  value === null ? null : round(value);
const highest = (values: readonly number[]) => (values.length > 0 ? Math.max(...values) : null);

/** The middle of directions in whole degrees: 5 for 355 and 15. */
export function meanDirection(directions: readonly number[]): number | null {
  if (directions.length === 0) return null;
  const east = sum(directions.map((direction) => Math.sin(direction * RAD)));
  const north = sum(directions.map((direction) => Math.cos(direction * RAD)));
  return Math.round(directionOf(east, north)) % 360;
}

/** The places of each day's hours in the lists, days in their order. */
function hoursByDay(hourly: Hourly): [date: string, hours: number[]][] {
  const days = new Map<string, number[]>();
  hourly.time.forEach((time, i) => {
    const date = time.slice(0, 10);
    days.set(date, [...(days.get(date) ?? []), i]);
  });
  return [...days];
}

export function dailyWinds(hourly: Hourly): DailyWind[] {
  const of = (name: WeatherSeries) => seriesOf(hourly, name);
  const [speed, direction, gust] = [of('windspeed_10m'), of('winddirection_10m'), of('windgusts_10m')];
  const [pressure, cloud, rain] = [of('pressure_msl'), of('cloudcover'), of('precipitation')];
  return hoursByDay(hourly).flatMap(([date, all]): DailyWind[] => {
    const hours = all.filter((i) => speed[i] != null && direction[i] != null);
    const values = (series: (number | null)[]) => present(hours.map((i) => series[i] ?? null));
    const speeds = values(speed);
    if (speeds.length === 0) return [];
    const gusts = values(gust);
    const pressures = values(pressure);
    const changes = hours.flatMap((i) => {
      const [now, before] = [pressure[i], hours.includes(i - 3) ? pressure[i - 3] : null];
      return now == null || before == null ? [] : [now - before];
    });
    return [
      {
        date,
        avgWindSpeed: tenth(mean(speeds) as number),
        avgWindDir: meanDirection(values(direction)) as number,
        maxWindSpeed: tenth(Math.max(...speeds)),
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

/** Aggregates the values of some hours: their mean, their middle direction, the highest of them. */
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

export function dailySeas(hourly: Hourly): DailyMarine[] {
  return hoursByDay(hourly).map(([date, hours]) => {
    const values = (name: MarineSeries) => {
      const series = seriesOf(hourly, name);
      return present(hours.map((i) => series[i] ?? null));
    };
    return readSea(date, {
      average: (name) => orNull(mean(values(name)), tenth),
      direction: (name) => meanDirection(values(name)),
      highest: (name) => orNull(highest(values(name)), tenth),
    });
  });
}

export function hourlyPoints(hourly: Hourly): HourlyPoint[] {
  const of = (name: WeatherSeries) => seriesOf(hourly, name);
  const [speed, direction, gust] = [of('windspeed_10m'), of('winddirection_10m'), of('windgusts_10m')];
  const [pressure, cloud, rain] = [of('pressure_msl'), of('cloudcover'), of('precipitation')];
  return hourly.time.flatMap((time, i): HourlyPoint[] => {
    const [windSpeed, windDir] = [speed[i], direction[i]];
    if (windSpeed == null || windDir == null) return [];
    const [now, before] = [pressure[i] ?? null, pressure[i - 3] ?? null];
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
  const isLeft = ({ date }: { date: string }) => date >= today;
  return { ...forecast, hours, days: forecast.days.filter(isLeft), marine: forecast.marine.filter(isLeft) };
}

/** Index of each hour in a list. A route's weather is looked up thousands of times. */
const placesOfHours = new WeakMap<object, Map<number, number>>();

function placeOfHour<T>(list: readonly T[], timeOf: (entry: T) => string, timeMs: number): number {
  let places = placesOfHours.get(list);
  if (!places) {
    places = new Map(list.map((entry, i) => [Math.floor(utcMs(timeOf(entry)) / HOUR_MS), i]));
    placesOfHours.set(list, places);
  }
  return places.get(Math.floor(timeMs / HOUR_MS)) ?? -1;
}

/** The hour that holds a moment, or null where the forecast has none. */
export const hourAt = (hours: readonly HourlyPoint[], timeMs: number): HourlyPoint | null =>
  hours[placeOfHour(hours, ({ time }) => time, timeMs)] ?? null;

/** The record of a moment's UTC day: of `days` or of `marine`. */
export function dayAt<T extends { date: string }>(days: readonly T[], timeMs: number): T | null {
  return days.find(({ date }) => date === utcDate(timeMs)) ?? null;
}

/** The sea in the hour that holds a moment, or null where the forecast has none. */
export function seaHourAt({ seaHours }: ForecastPoint, timeMs: number): DailyMarine | null {
  const i = seaHours ? placeOfHour(seaHours.time, (time) => time, timeMs) : -1;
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
