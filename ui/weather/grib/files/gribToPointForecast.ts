import { HOUR_MS, utcMs, utcText } from '../../../../common/utcTime';
import {
  type DailyMarine,
  dailySeas,
  dailyWinds,
  type ForecastPoint,
  hourlyPoints,
} from '../../../core/net/forecastPoint';
import type { Hourly } from '../../../core/net/hourlyResponse';
import {
  type GribFile,
  type GribPoint,
  type GribTimeStep,
  gribGustKn,
  gribMadeAtMs,
  gribStepValidTimeMs,
} from '../decode/gribFile';
import { nearestGribNode } from '../decode/gribLookUp';

/** The weather service's names of series, each with a function that reads its value from a GRIB point. */
const SERIES: Record<string, (point: GribPoint) => number | undefined> = {
  windspeed_10m: (p) => p.windSpeed,
  winddirection_10m: (p) => p.windDir,
  windgusts_10m: gribGustKn,
  pressure_msl: (p) => p.pressure,
  wave_height: (p) => p.waveHeight,
  wave_direction: (p) => p.waveDirection,
  wave_period: (p) => p.wavePeriod,
  wave_peak_period: (p) => p.wavePeriod,
  wind_wave_height: (p) => p.windWaveHeight,
  wind_wave_direction: (p) => p.windWaveDirection,
  wind_wave_period: (p) => p.windWavePeriod,
  swell_wave_height: (p) => p.swellHeight,
  swell_wave_direction: (p) => p.swellDirection,
  swell_wave_period: (p) => p.swellPeriod,
  swell_wave_peak_period: (p) => p.swellPeriod,
  secondary_swell_wave_height: (p) => p.secondarySwellHeight,
  secondary_swell_wave_direction: (p) => p.secondarySwellDirection,
  secondary_swell_wave_period: (p) => p.secondarySwellPeriod,
  ocean_current_velocity: (p) => p.oceanCurrentVelocity,
  ocean_current_direction: (p) => p.oceanCurrentDirection,
  sea_level_height_msl: (p) => p.seaLevelHeight,
};

/** The steps of the first member. The other members of an ensemble repeat the same times. */
const oneMember = (steps: readonly GribTimeStep[]) =>
  steps.filter(({ member }) => member === steps[0]?.member);

/**
 * Converts a file's values at a position to the weather service's format, with one entry for each time step. Null if the file
 * has no wind there; without sea values `marine` is empty. The program doesn't use this at present: its
 * views take the weather from `weatherAt`.
 */
export function gribToPointForecast(file: GribFile, lat: number, lng: number): ForecastPoint | null {
  const readings = oneMember(file.timeSteps).flatMap((step) => {
    const point = nearestGribNode(step, lat, lng);
    return point ? [{ timeMs: gribStepValidTimeMs(step), point, madeAtMs: gribMadeAtMs(file, step) }] : [];
  });
  readings.sort((a, b) => a.timeMs - b.timeMs);
  const series = Object.entries(SERIES).map(([name, valueIn]) => [
    name,
    readings.map((f) => valueIn(f.point) ?? null),
  ]);
  const hourly = { ...Object.fromEntries(series), time: readings.map((f) => utcText(f.timeMs)) } as Hourly;
  const changeAt = pressureChanges(readings);
  const hours = hourlyPoints(hourly).map((hour) => ({
    ...hour,
    pressureTendency3h: changeAt(utcMs(hour.time)),
  }));
  if (hours.length === 0) return null;

  const days = dailyWinds(hourly).map((day) => {
    const ofDay = hours.filter((hour) => hour.time.startsWith(day.date));
    const changes = ofDay.map((hour) => hour.pressureTendency3h ?? 0);
    return { ...day, maxPressureDrop3h: Math.min(0, ...changes), maxPressureRise3h: Math.max(0, ...changes) };
  });
  return {
    lat,
    lng,
    days,
    marine: dailySeas(hourly).filter(hasSeaValue),
    hours,
    // The time of the model run, not of the import: a file from last week is a week old.
    fetchedAt: Math.max(...readings.map((f) => f.madeAtMs)),
  };
}

const hasSeaValue = ({ date, ...values }: DailyMarine) =>
  Object.values(values).some((value) => value !== null);

/** Returns a function for the change of pressure in the three hours before a time, interpolated between steps. */
function pressureChanges(readings: readonly { timeMs: number; point: GribPoint }[]) {
  const pressures = readings.flatMap(({ timeMs, point: { pressure } }) =>
    pressure === undefined ? [] : [{ timeMs, pressure }],
  );
  const pressureAt = (timeMs: number) => {
    const next = pressures.findIndex((step) => step.timeMs >= timeMs);
    const before = pressures[next - 1];
    const after = pressures[next];
    if (!after || after.timeMs === timeMs) return after?.pressure ?? null;
    if (!before) return null;
    const elapsed = (timeMs - before.timeMs) / (after.timeMs - before.timeMs);
    return before.pressure + elapsed * (after.pressure - before.pressure);
  };
  return (timeMs: number) => {
    const now = pressureAt(timeMs);
    const earlier = pressureAt(timeMs - 3 * HOUR_MS);
    // `+ 0` turns -0 into 0.
    return now === null || earlier === null ? null : Math.round((now - earlier) * 10) / 10 + 0;
  };
}
