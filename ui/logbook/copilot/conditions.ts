import { angleBetween } from '../../../common/angles';
import { initialBearingDeg, type LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { meanDirection } from '../../core/net/forecastPoint';
import { type Polar, polarSpeed } from '../../routing/polar/polar';
import type { LogEntry } from '../automatic/logbook';
import type { InstrumentHistorySample } from './instrumentHistory';
import { type PressureReading, type PressureTrend, pressureTrend } from './pressureTrend';
import type { Heard } from './silence';

/** All that the copilot judges by. */
export interface Observations {
  now: number;
  /** Of the real boat's instruments, the newest last. */
  history: readonly InstrumentHistorySample[];
  /** The boat's barometer in the last three hours, the newest last. */
  barometer: readonly PressureReading[];
  /** When the instruments last told anything. */
  heardAt: number | null;
  heard: Heard;
  /** The newest entry of this recording. */
  entry: LogEntry | null;
  position: LatLng | null;
  /** The waypoint that the boat is heading for. */
  destination: LatLng | null;
  polar: Polar | null;
}

/** Without `from` the boat measures it. */
export interface Known {
  value: number;
  from?: 'apparent' | 'forecast';
}

/** How the boat sails, as means of ten minutes: no gust and no wave is in them. Null is unknown. */
export interface CopilotConditions extends Pick<Observations, 'position'> {
  /** Degrees true. */
  heading: number | null;
  /** Knots over ground, and through the water. */
  speedKts: number | null;
  speedThroughWater: number | null;
  windSpeed: Known | null;
  /** Without its gusts, knots: the mean, or what it has no longer fallen below since a squall came. */
  steadyWindKn: number | null;
  /** Degrees true that it comes from, as measured on board. */
  windDir: number | null;
  /** Degrees between the bow and the true wind, 0 to 180. */
  twa: number | null;
  /** Hectopascals. */
  pressure: Known | null;
  trend: PressureTrend | null;
  /** What the polar promises for these ten minutes under sail; null unless the speed through the water is known. */
  expectedPolarSpeed: number | null;
  destinationBearing: number | null;
  isUnderEngine: boolean;
}

export const WINDOW_MS = 10 * 60_000;
/** Of two minutes. */
const LULL_SAMPLES = 5;
/** Samples come with small delays. */
const WHOLE_WINDOW_MS = WINDOW_MS - 60_000;
/** An hour is the longest interval between entries. */
const ENTRY_MS = 1.25 * HOUR_MS;
/** Below it a heading tells little of where the boat goes. */
export const UNDER_WAY_KN = 2;
/** A boat that makes less over ground is moored, whatever stream runs past her. */
const AT_REST_KN = 0.5;

export const meanOf = (values: readonly number[]): number | null =>
  values.length > 0 ? values.reduce((sum, value) => sum + value, 0) / values.length : null;

/** The samples of the ten minutes before a time. */
export const tenMinutesTo = (history: readonly InstrumentHistorySample[], end: number) =>
  history.filter(({ timestamp }) => timestamp <= end && end - timestamp < WINDOW_MS);

type Figure = 'windSpeed' | 'windDir' | 'heading' | 'sog' | 'stw';

/** Every value of a figure; none when its sensor is silent now. */
export const valuesOf = (samples: readonly InstrumentHistorySample[], figure: Figure): number[] =>
  (samples.at(-1)?.[figure] ?? null) === null ? [] : samples.flatMap((sample) => sample[figure] ?? []);

const isUnderWay = ({ sog, stw }: InstrumentHistorySample) =>
  (stw ?? sog ?? 0) >= UNDER_WAY_KN && (sog ?? UNDER_WAY_KN) >= AT_REST_KN;

export const isAtRest = ({ speedKts }: CopilotConditions) => speedKts !== null && speedKts < AT_REST_KN;

/** Boat speed, and what the polar makes of the wind, at each moment under sail. */
function sailed(samples: readonly InstrumentHistorySample[], polar: Polar | null) {
  return samples.flatMap((sample) => {
    const { stw, heading, windDir, windSpeed } = sample;
    if (!polar || stw === null || heading === null || windDir === null || windSpeed === null) return [];
    if (!isUnderWay(sample) || sample.isUnderEngine) return [];
    return [{ stw, expected: polarSpeed(polar, angleBetween(heading, windDir), windSpeed) }];
  });
}

export function buildCopilotConditions(observed: Observations): CopilotConditions {
  const { now, history, polar, position, destination } = observed;
  const latest = history.at(-1);
  const recent = tenMinutesTo(history, now);
  const isWhole = recent[0] !== undefined && now - recent[0].timestamp >= WHOLE_WINDOW_MS;
  const entry = observed.entry && now - Date.parse(observed.entry.timestamp) <= ENTRY_MS && observed.entry;
  const alike = recent.filter(({ isApparent }) => isApparent === latest?.isApparent);
  const winds = valuesOf(alike, 'windSpeed');
  const measuredWind = meanOf(winds);
  const lull = Math.min(...winds.slice(-LULL_SAMPLES));
  const isTrue = measuredWind !== null && !latest?.isApparent;
  const forecastWind = entry && entry.windFrom === 'forecast' ? entry.windSpeed : null;
  const forecastPressure = entry && entry.pressureFrom === 'forecast' ? entry.pressure : null;
  const pressure = latest?.pressure ?? null;
  const angles = alike.flatMap(({ heading, windDir }) =>
    heading === null || windDir === null ? [] : angleBetween(heading, windDir),
  );
  const underSail = isWhole ? sailed(recent, polar) : [];
  return {
    position,
    heading: meanDirection(valuesOf(recent, 'heading')),
    speedKts: meanOf(valuesOf(recent, 'sog')) ?? (entry && !latest ? entry.speedKts : null),
    speedThroughWater: meanOf(underSail.map(({ stw }) => stw)) ?? meanOf(valuesOf(recent, 'stw')),
    windSpeed:
      measuredWind !== null
        ? { value: measuredWind, ...(!isTrue && { from: 'apparent' }) }
        : forecastWind !== null
          ? { value: forecastWind, from: 'forecast' }
          : null,
    steadyWindKn: measuredWind === null ? forecastWind : Math.max(isWhole ? measuredWind : 0, lull),
    windDir: isTrue ? meanDirection(valuesOf(alike, 'windDir')) : null,
    twa: isTrue && latest?.heading !== null ? meanOf(angles) : null,
    pressure:
      pressure !== null
        ? { value: pressure }
        : forecastPressure !== null
          ? { value: forecastPressure, from: 'forecast' }
          : null,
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

/** For the language model: a line for each known value. */
export function formatConditions(conditions: CopilotConditions): string {
  const { position, windSpeed, pressure, trend } = conditions;
  const line = (name: string, value: number | null, decimals: number, unit: string, from?: Known['from']) =>
    value === null ? [] : [`${name}: ${value.toFixed(decimals)}${unit}${from ? ORIGINS[from] : ''}`];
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
