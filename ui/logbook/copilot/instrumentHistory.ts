import { radToDeg } from '../../../common/angles';
import { HOUR_MS } from '../../../common/utcTime';
import { headingOf, type InstrumentSnapshot } from '../../onboard/signalk/instrumentSnapshot';
import { isUnderEngine } from '../../onboard/signalk/isUnderEngine';
import { currentMovement, oldReadings } from '../../onboard/signalk/readingAge';
import { ifKnown, msToKnots } from '../../onboard/signalk/units';
import { measuredWeather } from '../automatic/measuredWeather';

/** What the boat's instruments measure at one time. Null means unknown or outdated. */
export interface InstrumentHistorySample {
  /** Milliseconds, by this computer's clock. */
  timestamp: number;
  /** Hectopascals. */
  pressure: number | null;
  /** Knots. */
  windSpeed: number | null;
  /** True direction that the wind comes from, in degrees. */
  windDir: number | null;
  /** Whether the wind is the apparent one, because the true wind is unknown. */
  isApparent: boolean;
  /** Degrees true; null for a magnetic compass without known variation. */
  heading: number | null;
  /** Course over ground, degrees true. */
  cog: number | null;
  /** Speed over ground, knots. */
  sog: number | null;
  /** Speed through water, knots. */
  stw: number | null;
  /** Metres. */
  depth: number | null;
  /** The charge is from 0 to 1. */
  batteries: readonly { id: string; name: string; voltage: number | null; charge: number | null }[];
  isUnderEngine: boolean;
}

const MAX_LABEL_CHARS = 32;

/** Shortens a name given on board, so that it can't carry instructions to the language model. */
export const asLabel = (name: string) => name.replace(/[\s\p{C}]+/gu, ' ').slice(0, MAX_LABEL_CHARS);

/** Returns the instruments' current values as a sample. */
export function sampleOf(data: InstrumentSnapshot, now: number): InstrumentHistorySample {
  const { windSpeed, windDir, windFrom, pressure, depth } = measuredWeather(data, now);
  const movement = currentMovement(data.navigation, data.seenAt, now);
  const oldPaths = oldReadings(data.seenAt, now);
  const inKnots = (speed: number | null) => (data.connected ? ifKnown(speed, msToKnots) : null);
  const inDegrees = (angle: number | null) => (data.connected ? ifKnown(angle, radToDeg) : null);
  const isTrue = movement.headingTrue !== null || movement.magneticVariation !== null;
  return {
    timestamp: now,
    pressure,
    windSpeed,
    windDir,
    depth,
    isApparent: windFrom === 'apparent',
    heading: isTrue ? inDegrees(headingOf(movement)) : null,
    cog: inDegrees(movement.courseOverGround),
    sog: inKnots(movement.speedOverGround),
    stw: inKnots(movement.speedThroughWater),
    batteries: data.batteries.flatMap(({ id, name, ...reading }) => {
      const current = (path: string, value: number | null) =>
        data.connected && !(`electrical.batteries.${id}.${path}` in oldPaths) ? value : null;
      const voltage = current('voltage', reading.voltage);
      const charge = current('capacity.stateOfCharge', reading.stateOfCharge);
      return voltage === null && charge === null ? [] : [{ id, name: asLabel(name || id), voltage, charge }];
    }),
    isUnderEngine: isUnderEngine(data, now),
  };
}

const SAMPLE_INTERVAL_MS = 30_000;
const HISTORY_MS = 3 * HOUR_MS;

/** Appends a sample to the history. Thins out the older ones to one every 30 seconds, and drops those over three hours old. */
export function withSample(
  history: readonly InstrumentHistorySample[],
  sample: InstrumentHistorySample,
): readonly InstrumentHistorySample[] {
  const [before, last] = history.slice(-2);
  const isClose = before && last && Math.abs(last.timestamp - before.timestamp) < SAMPLE_INTERVAL_MS;
  const thinnedHistory = isClose ? history.slice(0, -1) : history;
  return [
    ...thinnedHistory.filter(({ timestamp }) => Math.abs(sample.timestamp - timestamp) <= HISTORY_MS),
    sample,
  ];
}
