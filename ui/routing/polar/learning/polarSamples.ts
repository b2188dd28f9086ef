import { angleBetween, RAD } from '../../../../common/angles';
import type { WaveState } from '../../../weather/passage/weatherGrid';
import { speedFactorInWaves } from '../../router/sailing';
import { minimumSailingTwa, type Polar } from '../polar';

/** The fields of a log entry from which a speed can be learned. Null or absent means unknown. */
export interface SailedEntry {
  /** Degrees true. */
  heading: number | null;
  /** Knots over ground. */
  speedKts: number | null;
  /** Knots. */
  windSpeed: number | null;
  /** Direction that the wind comes from, in degrees. */
  windDir: number | null;
  /** Source of the wind. Set only if it isn't the true wind measured on board. */
  windFrom?: string;
  /** Knots, as measured on board. */
  speedThroughWater?: number | null;
  /** Knots. */
  currentSpeed?: number | null;
  /** Direction that the current sets to, in degrees. */
  currentDir?: number | null;
  /** Metres. */
  waveHeight?: number | null;
  /** Seconds. */
  wavePeriod?: number | null;
  /** Direction that the waves come from, in degrees. */
  waveDirection?: number | null;
  isUnderEngine?: boolean;
}

/** A usable observation of the boat under sail. */
export interface PolarSample {
  twa: number;
  tws: number;
  /** Knots through the water. */
  boatSpeed: number;
  waveHeight: number;
  wavePeriod: number | null;
  waveDirection: number | null;
  /**
   * Heading in degrees true. The course between two entries isn't used, because the boat may have tacked between them.
   */
  courseBearing: number;
  /** Speed corrected to flat water, which is what a polar contains. */
  flatSpeed: number;
}

const POLAR_SAMPLE_MIN_SPEED_KTS = 0.5;
const POLAR_SAMPLE_MIN_WIND_KTS = 3;

/**
 * Speed through the water: as logged, or computed from the speed over ground and the current. Null if neither is known.
 */
function waterSpeed(entry: SailedEntry, headingDeg: number): number | null {
  const { speedKts, speedThroughWater, currentSpeed, currentDir } = entry;
  if (speedThroughWater != null) return speedThroughWater;
  if (speedKts === null || currentSpeed == null || currentDir == null) return null;
  const offBow = (currentDir - headingDeg) * RAD;
  const abeam = currentSpeed * Math.sin(offBow);
  return Math.sqrt(Math.max(0, speedKts ** 2 - abeam ** 2)) - currentSpeed * Math.cos(offBow);
}

/** Converts the waves of a sample to the router's format. */
export const seaOf = ({ waveHeight, wavePeriod, waveDirection }: PolarSample): WaveState => ({
  height: waveHeight,
  ...(wavePeriod !== null && { period: wavePeriod }),
  ...(waveDirection !== null && { direction: waveDirection }),
});

/**
 * Extracts the usable observations of a crossing, corrected for current and waves. An entry needs a heading, true wind,
 * wave height and speed through the water, and the polar must cover its wind angle and speed.
 */
export function extractPolarSamples(entries: readonly SailedEntry[], polar: Polar): PolarSample[] {
  const minTwa = minimumSailingTwa(polar);
  const minTws = Math.max(POLAR_SAMPLE_MIN_WIND_KTS, polar.tws[0] ?? 0);
  const maxTws = polar.tws.at(-1) ?? 0;
  return entries.flatMap((entry) => {
    const { heading, speedKts, windSpeed: tws, windDir, windFrom, waveHeight, isUnderEngine } = entry;
    if (heading === null || tws === null || windDir === null || windFrom || isUnderEngine) return [];
    // A boat at anchor is left out: a tidal stream turns the paddle wheel of her log.
    if (speedKts !== null && speedKts < POLAR_SAMPLE_MIN_SPEED_KTS) return [];
    const boatSpeed = waterSpeed(entry, heading);
    const twa = angleBetween(heading, windDir);
    if (boatSpeed === null || boatSpeed < POLAR_SAMPLE_MIN_SPEED_KTS || waveHeight == null) return [];
    if (tws < minTws || tws > maxTws || twa < minTwa) return [];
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
    return [{ ...sample, flatSpeed: boatSpeed / speedFactorInWaves(polar, seaOf(sample), heading) }];
  });
}
