import { angleBetween, RAD } from '../../../../common/angles';
import type { WaveState } from '../../../weather/passage/weatherGrid';
import { wavesKeep } from '../../router/sailing';
import { minimumSailingTwa, type Polar } from '../polar';

/** What a log entry tells of how the boat sailed. Null or absent is unknown. */
export interface SailedEntry {
  /** Degrees true. */
  heading: number | null;
  /** Knots over ground. */
  speedKts: number | null;
  /** Knots, and degrees that it comes from. */
  windSpeed: number | null;
  windDir: number | null;
  /** Set when it isn't the true wind as measured on board. */
  windFrom?: string;
  /** Knots by the boat's log. */
  speedThroughWater?: number | null;
  /** Knots, and degrees that it sets to. */
  currentSpeed?: number | null;
  currentDir?: number | null;
  /** Metres, seconds, and degrees that they come from. */
  waveHeight?: number | null;
  wavePeriod?: number | null;
  waveDirection?: number | null;
  isUnderEngine?: boolean;
}

/** One moment under sail. */
export interface PolarSample {
  twa: number;
  tws: number;
  /** Knots through the water. */
  boatSpeed: number;
  waveHeight: number;
  wavePeriod: number | null;
  waveDirection: number | null;
  /** Degrees true, as she headed: between two entries a boat tacks. */
  courseBearing: number;
  /** Knots that she would have made in flat water, which is what a polar tells. */
  flatSpeed: number;
}

const POLAR_SAMPLE_MIN_SPEED_KTS = 0.5;
const POLAR_SAMPLE_MIN_WIND_KTS = 3;

/** By the boat's log; without one, what the current leaves of her speed over ground. Null in unknown water. */
function waterSpeed(entry: SailedEntry, headingDeg: number): number | null {
  const { speedKts, speedThroughWater, currentSpeed, currentDir } = entry;
  if (speedThroughWater != null) return speedThroughWater;
  if (speedKts === null || currentSpeed == null || currentDir == null) return null;
  const offBow = (currentDir - headingDeg) * RAD;
  const abeam = currentSpeed * Math.sin(offBow);
  return Math.sqrt(Math.max(0, speedKts ** 2 - abeam ** 2)) - currentSpeed * Math.cos(offBow);
}

export const seaOf = ({ waveHeight, wavePeriod, waveDirection }: PolarSample): WaveState => ({
  height: waveHeight,
  ...(wavePeriod !== null && { period: wavePeriod }),
  ...(waveDirection !== null && { direction: waveDirection }),
});

/**
 * What a crossing says about a boat, freed from current and sea: the router adds both again. Only entries count that know
 * heading, true wind, water and sea, and only where the polar has something to compare.
 */
export function extractPolarSamples(entries: readonly SailedEntry[], polar: Polar): PolarSample[] {
  const closest = minimumSailingTwa(polar);
  const [lightest = 0, strongest = 0] = [polar.tws[0], polar.tws.at(-1)];
  return entries.flatMap((entry) => {
    const { heading, speedKts, windSpeed: tws, windDir, windFrom, waveHeight, isUnderEngine } = entry;
    if (heading === null || tws === null || windDir === null || windFrom || isUnderEngine) return [];
    // At anchor the stream turns the log, too.
    if (speedKts !== null && speedKts < POLAR_SAMPLE_MIN_SPEED_KTS) return [];
    const boatSpeed = waterSpeed(entry, heading);
    const twa = angleBetween(heading, windDir);
    if (boatSpeed === null || boatSpeed < POLAR_SAMPLE_MIN_SPEED_KTS || waveHeight == null) return [];
    if (tws < Math.max(POLAR_SAMPLE_MIN_WIND_KTS, lightest) || tws > strongest || twa < closest) return [];
    const { wavePeriod = null, waveDirection = null } = entry;
    const sample = {
      twa,
      tws,
      boatSpeed,
      waveHeight,
      wavePeriod,
      waveDirection,
      courseBearing: heading,
      flatSpeed: boatSpeed,
    };
    return [{ ...sample, flatSpeed: boatSpeed / wavesKeep(polar, seaOf(sample), heading) }];
  });
}
