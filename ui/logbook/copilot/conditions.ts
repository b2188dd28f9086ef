import { angleBetween } from '../../../common/angles';
import { initialBearingDeg, type LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import type { Message } from '../../core/i18n/texts';
import { meanDirection } from '../../core/net/forecastPoint';
import { type Polar, polarSpeed } from '../../routing/polar/polar';
import type { LogEntry } from '../automatic/logbook';
import type { InstrumentHistorySample } from './instrumentHistory';
import { type MeasuredTrend, type PressureReading, pressureTrend } from './pressureTrend';
import type { LastHeard } from './silentSensors';

/** A finding of the route watch, as text. */
export interface WeatherAhead {
  severity: 'danger' | 'warning';
  text: Message;
}

/** The input of the copilot's rules. */
export interface Observations {
  now: number;
  /** Samples of the real boat's instruments, newest last. */
  history: readonly InstrumentHistorySample[];
  /** Readings of the boat's barometer in the last three hours, newest last. */
  barometer: readonly PressureReading[];
  /** Time of the last value from any instrument. */
  lastValueAt: number | null;
  lastHeard: LastHeard;
  /** The newest log entry of the current recording. */
  entry: LogEntry | null;
  position: LatLng | null;
  /** The worst that the route watch has found on the way ahead. Null also without a route. */
  ahead: WeatherAhead | 'unknown' | null;
  /** The waypoint that the boat is heading for. */
  destination: LatLng | null;
  polar: Polar | null;
  /** An alarm of the program is on, such as that for a collision, also while it is silenced. */
  isAlarmed: boolean;
  /** The boat's draft in metres. */
  keelM: number;
}

/**
 * A value with its source. Without `from` it was measured on board. "apparent": only the apparent wind was measured, not the
 * true one.
 */
export interface SourcedValue {
  value: number;
  from?: 'apparent' | 'forecast';
}

/** The boat's situation. Speeds and directions are means over ten minutes, to smooth out gusts and waves. Null means unknown. */
export interface CopilotConditions extends Pick<Observations, 'position'> {
  /** Degrees true. */
  heading: number | null;
  /** Knots over ground, and through the water. */
  speedKts: number | null;
  speedThroughWater: number | null;
  windSpeed: SourcedValue | null;
  /** The wind without gusts, in knots: the mean or, if higher, the minimum of the last two minutes, which detects a squall. */
  steadyWindKn: number | null;
  /** True direction that the wind comes from, in degrees, measured on board. */
  windDir: number | null;
  /** True wind angle, 0 to 180 degrees. */
  twa: number | null;
  /** Hectopascals. */
  pressure: SourcedValue | null;
  trend: MeasuredTrend | null;
  /** The polar's speed for the wind of these ten minutes. Null under engine or if the speed through the water is unknown. */
  expectedPolarSpeed: number | null;
  destinationBearing: number | null;
  isUnderEngine: boolean;
}

/** Period over which speeds and directions are averaged. */
export const WINDOW_MS = 10 * 60_000;
/** Number of samples in two minutes. */
const LULL_SAMPLES = 5;
/** Slightly shorter than the window, because samples arrive with delays. */
const FULL_WINDOW_MS = WINDOW_MS - 60_000;
/** An older log entry isn't used. The longest interval between entries is an hour. */
const MAX_ENTRY_AGE_MS = 1.25 * HOUR_MS;
/** A slower boat isn't under way: its heading says little about its course. */
export const UNDER_WAY_KN = 2;
/**
 * A boat that is slower over ground is moored or at anchor, even if the current gives it speed through the water. This is the real
 * boat's mean of ten minutes, also during a demonstration, in which `useRestingPlace` is about the simulated one.
 */
const AT_REST_KN = 0.5;

export const meanOf = (values: readonly number[]): number | null =>
  values.length > 0 ? values.reduce((sum, value) => sum + value, 0) / values.length : null;

/** Returns the samples of the ten minutes before a time. */
export const tenMinutesBefore = (history: readonly InstrumentHistorySample[], end: number) =>
  history.filter(({ timestamp }) => timestamp <= end && end - timestamp < WINDOW_MS);

type SampleValue = 'windSpeed' | 'windDir' | 'heading' | 'sog' | 'stw';

/** Returns all values of a sensor; none if the newest sample lacks one, because the sensor is silent then. */
export const valuesOf = (samples: readonly InstrumentHistorySample[], key: SampleValue): number[] =>
  (samples.at(-1)?.[key] ?? null) === null ? [] : samples.flatMap((sample) => sample[key] ?? []);

const isUnderWay = ({ sog, stw }: InstrumentHistorySample) =>
  (stw ?? sog ?? 0) >= UNDER_WAY_KN && (sog ?? UNDER_WAY_KN) >= AT_REST_KN;

export const isAtRest = ({ speedKts }: CopilotConditions) => speedKts !== null && speedKts < AT_REST_KN;

/** Returns the boat's speed and that of the polar for each sample under sail. */
function polarComparisons(samples: readonly InstrumentHistorySample[], polar: Polar | null) {
  return samples.flatMap((sample) => {
    const { stw, heading, windDir, windSpeed } = sample;
    if (!polar || stw === null || heading === null || windDir === null || windSpeed === null) return [];
    if (!isUnderWay(sample) || sample.isUnderEngine) return [];
    return [{ stw, expected: polarSpeed(polar, angleBetween(heading, windDir), windSpeed) }];
  });
}

/** Returns the value measured on board, or else the forecast's; null if both are unknown. */
function measuredOrForecast(measured: number | null, forecast: number | null): SourcedValue | null {
  if (measured !== null) return { value: measured };
  return forecast === null ? null : { value: forecast, from: 'forecast' };
}

/** Computes the boat's situation from the observations. */
export function buildCopilotConditions(observed: Observations): CopilotConditions {
  const { now, history, polar, position, destination } = observed;
  const latest = history.at(-1);
  const recent = tenMinutesBefore(history, now);
  const isWindowFull = recent[0] !== undefined && now - recent[0].timestamp >= FULL_WINDOW_MS;
  const entry =
    observed.entry && now - Date.parse(observed.entry.timestamp) <= MAX_ENTRY_AGE_MS && observed.entry;
  const sameWindKind = recent.filter(({ isApparent }) => isApparent === latest?.isApparent);
  const winds = valuesOf(sameWindKind, 'windSpeed');
  const measuredWind = meanOf(winds);
  const lullKn = Math.min(...winds.slice(-LULL_SAMPLES));
  const isTrue = measuredWind !== null && !latest?.isApparent;
  const forecastWind = entry && entry.windFrom === 'forecast' ? entry.windSpeed : null;
  const forecastPressure = entry && entry.pressureFrom === 'forecast' ? entry.pressure : null;
  const pressure = latest?.pressure ?? null;
  const angles = sameWindKind.flatMap(({ heading, windDir }) =>
    heading === null || windDir === null ? [] : angleBetween(heading, windDir),
  );
  const underSail = isWindowFull ? polarComparisons(recent, polar) : [];
  return {
    position,
    heading: meanDirection(valuesOf(recent, 'heading')),
    speedKts: meanOf(valuesOf(recent, 'sog')) ?? (entry && !latest ? entry.speedKts : null),
    // From the same samples as `expectedPolarSpeed`, with which it is compared.
    speedThroughWater: meanOf(underSail.map(({ stw }) => stw)) ?? meanOf(valuesOf(recent, 'stw')),
    windSpeed:
      measuredWind !== null && !isTrue
        ? { value: measuredWind, from: 'apparent' }
        : measuredOrForecast(measuredWind, forecastWind),
    // Until there are ten minutes of samples, a single gust could still raise the mean, so only the minimum counts.
    steadyWindKn: measuredWind === null ? forecastWind : Math.max(isWindowFull ? measuredWind : 0, lullKn),
    windDir: isTrue ? meanDirection(valuesOf(sameWindKind, 'windDir')) : null,
    twa: isTrue && latest?.heading !== null ? meanOf(angles) : null,
    pressure: measuredOrForecast(pressure, forecastPressure),
    trend: pressure === null ? null : pressureTrend(observed.barometer, now),
    expectedPolarSpeed:
      underSail.length > recent.length / 2 ? meanOf(underSail.map(({ expected }) => expected)) : null,
    destinationBearing:
      position && destination
        ? initialBearingDeg(position.lat, position.lng, destination.lat, destination.lng)
        : null,
    isUnderEngine: latest?.isUnderEngine ?? false,
  };
}

const ORIGINS = { apparent: ' (apparent)', forecast: ' (forecast, not measured)' };

/** Returns a line for each known value, for the language model. */
export function formatConditions(conditions: CopilotConditions): string {
  const { position, windSpeed, pressure, trend } = conditions;
  const line = (
    name: string,
    value: number | null,
    decimals: number,
    unit: string,
    from?: SourcedValue['from'],
  ) => (value === null ? [] : [`${name}: ${value.toFixed(decimals)}${unit}${from ? ORIGINS[from] : ''}`]);
  return [
    ...(position ? [`Position (lat, lng): ${position.lat.toFixed(4)}, ${position.lng.toFixed(4)}`] : []),
    ...line('Heading', conditions.heading, 0, '°'),
    ...line('Speed over ground', conditions.speedKts, 1, ' kts'),
    ...line('Speed through water', conditions.speedThroughWater, 1, ' kts'),
    ...line('Wind', windSpeed?.value ?? null, 0, ' kts', windSpeed?.from),
    ...line('Wind direction', conditions.windDir, 0, '°'),
    ...line('TWA', conditions.twa, 0, '°'),
    ...line('Pressure', pressure?.value ?? null, 0, ' hPa', pressure?.from),
    ...line('Pressure change in 3 hours', trend?.threeHourChange ?? null, 1, ' hPa'),
    ...line('Expected polar speed', conditions.expectedPolarSpeed, 1, ' kts'),
    ...line('Bearing of the next waypoint', conditions.destinationBearing, 0, '°'),
    ...(conditions.isUnderEngine ? ['Under engine'] : []),
  ].join('\n');
}
