import { radToDeg } from '../../../common/angles';
import { HOUR_MS } from '../../../common/utcTime';
import { headingOf, type InstrumentSnapshot } from '../../onboard/signalk/instrumentSnapshot';
import { isUnderEngine } from '../../onboard/signalk/isUnderEngine';
import { oldReadings, presentMovement } from '../../onboard/signalk/readingAge';
import { ifKnown, msToKnots } from '../../onboard/signalk/units';
import { measuredWeather } from '../automatic/measuredWeather';

/** What the boat measured at a moment. Null is unknown: nothing old is in it. */
export interface InstrumentHistorySample {
  /** By this computer's clock. */
  timestamp: number;
  /** Hectopascals. */
  pressure: number | null;
  /** Knots, and degrees true that it comes from. */
  windSpeed: number | null;
  windDir: number | null;
  /** The boat feels this wind; the true one is unknown. */
  isApparent: boolean;
  /** Degrees true; null for a compass whose variation nobody knows. */
  heading: number | null;
  /** Degrees true, and knots, over ground. */
  cog: number | null;
  sog: number | null;
  /** Knots through the water. */
  stw: number | null;
  /** Metres. */
  depth: number | null;
  batteries: readonly { id: string; name: string; voltage: number }[];
  isUnderEngine: boolean;
}

const LONGEST_LABEL = 32;

/** What somebody on board has called a thing, short enough to be no message to a language model. */
export const asLabel = (name: string) => name.replace(/[\s\p{C}]+/gu, ' ').slice(0, LONGEST_LABEL);

export function sampleOf(data: InstrumentSnapshot, now: number): InstrumentHistorySample {
  const { windSpeed, windDir, windFrom, pressure, depth } = measuredWeather(data, now);
  const movement = presentMovement(data.navigation, data.seenAt, now);
  const old = oldReadings(data.seenAt, now);
  const inKnots = (speed: number | null) => (data.connected ? ifKnown(speed, msToKnots) : null);
  const inDegrees = (angle: number | null) => (data.connected ? ifKnown(angle, radToDeg) : null);
  const isTrue = movement.headingTrue !== null || movement.magneticVariation !== null;
  return {
    timestamp: now,
    ...{ pressure, windSpeed, windDir, depth, isApparent: windFrom === 'apparent' },
    heading: isTrue ? inDegrees(headingOf(movement)) : null,
    cog: inDegrees(movement.courseOverGround),
    sog: inKnots(movement.speedOverGround),
    stw: inKnots(movement.speedThroughWater),
    batteries: data.batteries.flatMap(({ id, name, voltage }) =>
      data.connected && voltage !== null && !(`electrical.batteries.${id}.voltage` in old)
        ? [{ id, name: asLabel(name || id), voltage }]
        : [],
    ),
    isUnderEngine: isUnderEngine(data, now),
  };
}

const APART_MS = 30_000;
const KEPT_MS = 3 * HOUR_MS;

/** With the newest sample at the end. The ones before it stand half a minute apart, and go back three hours. */
export function withSample(
  history: readonly InstrumentHistorySample[],
  sample: InstrumentHistorySample,
): readonly InstrumentHistorySample[] {
  const [before, last] = history.slice(-2);
  const isClose = before && last && Math.abs(last.timestamp - before.timestamp) < APART_MS;
  const spaced = isClose ? history.slice(0, -1) : history;
  return [...spaced.filter(({ timestamp }) => Math.abs(sample.timestamp - timestamp) <= KEPT_MS), sample];
}
