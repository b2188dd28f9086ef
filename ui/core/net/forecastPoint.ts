import { directionOf } from '../../../common/compass';
import type { MarineSeries, WeatherSeries } from '../../../common/pointForecastRequests';
import { HOUR_MS, utcDate, utcText } from '../../../common/utcTime';
import { type Hourly, seriesOf } from './hourlyAnswer';

/** Wind in knots, pressure in hPa. Null where the forecast has no value: that is neither calm nor dry. */
export interface DailyWind {
  /** UTC, as "2026-12-20". */
  date: string;
  avgWindSpeed: number;
  /** Degrees that the wind comes from, below 360. */
  avgWindDir: number;
  maxWindSpeed: number;
  maxWindGust: number;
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
  windGust: number;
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
}

const RAD = Math.PI / 180;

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
        maxWindGust: tenth(Math.max(...speeds, ...values(gust))),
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

export function dailySeas(hourly: Hourly): DailyMarine[] {
  return hoursByDay(hourly).map(([date, hours]) => {
    const values = (name: MarineSeries) => {
      const series = seriesOf(hourly, name);
      return present(hours.map((i) => series[i] ?? null));
    };
    const average = (name: MarineSeries) => orNull(mean(values(name)), tenth);
    const direction = (name: MarineSeries) => meanDirection(values(name));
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
      waveHeightMax: orNull(highest(values('wave_height')), tenth),
      swellHeightMax: orNull(highest(values('swell_wave_height')), tenth),
    };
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
        windGust: gust[i] ?? windSpeed,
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

/** The hour that holds a moment, or null where the forecast has none. */
export function hourAt(hours: readonly HourlyPoint[], timeMs: number): HourlyPoint | null {
  const hour = utcText(timeMs).slice(0, 13);
  return hours.find(({ time }) => time.startsWith(hour)) ?? null;
}

/** The record of a moment's UTC day: of `days` or of `marine`. */
export function dayAt<T extends { date: string }>(days: readonly T[], timeMs: number): T | null {
  return days.find(({ date }) => date === utcDate(timeMs)) ?? null;
}

/** The hours of a sea that were asked for: a route's weather is judged again at each change. */
const seaHoursRead = new WeakMap<Hourly, (DailyMarine | null)[]>();

/** The sea in the hour that holds a moment, or null where the forecast has none. */
export function seaHourAt({ seaHours }: ForecastPoint, timeMs: number): DailyMarine | null {
  const i = seaHours?.time.indexOf(utcText(Math.floor(timeMs / HOUR_MS) * HOUR_MS)) ?? -1;
  if (!seaHours || i < 0) return null;
  const read = seaHoursRead.get(seaHours) ?? [];
  seaHoursRead.set(seaHours, read);
  if (read[i] === undefined) {
    const hour = Object.entries(seaHours).map(([name, series]) => [name, series?.slice(i, i + 1)]);
    read[i] = dailySeas(Object.fromEntries(hour))[0] ?? null;
  }
  return read[i] ?? null;
}
