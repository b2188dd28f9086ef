import { RAD } from '../../../common/angles';
import { type Bracket, bracketIndex } from './breakpoints';
import type { WaveDeratingTable } from './waveDerating';

/** Sail areas (m²) and hull dimensions (m) of a boat, as far as the source of its polar has them. */
export interface BoatSpecs {
  mainSail?: number;
  genoa?: number;
  spinnaker?: number;
  /** Kilograms. */
  displacement?: number;
  beam?: number;
  loa?: number;
  draft?: number;
}

/** Boat speeds by true wind angle and true wind speed. Both axes are in ascending order. */
export interface Polar {
  name: string;
  /** Knots. */
  tws: number[];
  /** Degrees, 0 to 180. */
  twa: number[];
  /** Knots: a row for each angle, a column for each wind speed. */
  speeds: number[][];
  boatSpecs?: BoatSpecs;
  waveDerating?: WaveDeratingTable;
}

/** The whole table as a string, to compare polars regardless of their names. */
export const speedsKey = ({ tws, twa, speeds }: Polar) => JSON.stringify([tws, twa, speeds]);

export const hasSameSpeeds = (a: Polar, b: Polar) => speedsKey(a) === speedsKey(b);

/** The smallest wind angle with a speed above 0; 0 for an empty table. */
export const minimumSailingTwa = ({ twa, speeds }: Polar): number =>
  twa[speeds.findIndex((row) => row.some((speed) => speed > 0))] ?? 0;

function interpolate(row: readonly number[], { low, high, fraction }: Bracket): number {
  const from = row[low] ?? 0;
  return from + ((row[high] ?? 0) - from) * fraction;
}

/** The boat speed at each angle of the polar, interpolated for a wind speed. */
function speedsInWind(polar: Polar, twsKn: number): number[] {
  const wind = bracketIndex(polar.tws, twsKn);
  return polar.speeds.map((row) => interpolate(row, wind));
}

/**
 * Boat speed in knots, interpolated. Outside the table's wind speeds the nearest column is used. Many tables have only
 * angles from 40° to 150°: for smaller angles the speed falls to 0 at 0°; for larger ones the boat makes good as much
 * downwind as at the last angle.
 */
export function polarSpeed(polar: Polar, twaDeg: number, twsKn: number): number {
  const twa = Math.min(180, Math.abs(twaDeg));
  const speed = interpolate(speedsInWind(polar, twsKn), bracketIndex(polar.twa, twa));
  const [first = 0, last = 180] = [polar.twa[0], polar.twa.at(-1)];
  if (twa < first) return (speed * twa) / first;
  return twa > last && last > 90 ? (speed * Math.cos(last * RAD)) / Math.cos(twa * RAD) : speed;
}

/** Speed made good along a course: the boat's speed and the current, each projected on it. */
export function projectedSpeedOnCourse(
  boatSpeedKn: number,
  headingDeg: number,
  courseDeg: number,
  currentSpeedKn = 0,
  currentDirectionDeg = 0,
  headingOffsetDeg = 0,
): number {
  return (
    boatSpeedKn * Math.cos((headingDeg + headingOffsetDeg - courseDeg) * RAD) +
    currentSpeedKn * Math.cos((currentDirectionDeg - courseDeg) * RAD)
  );
}

/** The layline of each tack as a bearing from the mark, with the wind angle and the VMC towards the mark. */
export interface VmcBearings {
  portBearing: number;
  stbdBearing: number;
  portVmc: number;
  stbdVmc: number;
  portTwa: number;
  stbdTwa: number;
  bestVmc: number;
}

/**
 * Finds the wind angle with the best VMC (velocity made good on the course) on each tack. `targetBearingDeg` and the
 * bearings in the result lead from the mark to the boat, so they are opposite to her course and headings.
 */
export function bestVmcHeadings(
  polar: Polar,
  twsKn: number,
  windDirDeg: number,
  targetBearingDeg: number,
  currentSpeedKn = 0,
  currentDirDeg = 0,
): VmcBearings {
  const bestOnTack = (side: 1 | -1) => {
    let bestSoFar = { bearing: 0, vmc: Number.NEGATIVE_INFINITY, twa: 45 };
    for (const twa of polar.twa) {
      if (twa < 20 || twa > 170) continue;
      const speed = polarSpeed(polar, twa, twsKn);
      if (speed < 0.5) continue;
      const bearing = (windDirDeg + side * twa + 540) % 360;
      const vmc = projectedSpeedOnCourse(speed, bearing, targetBearingDeg, currentSpeedKn, currentDirDeg);
      if (vmc > bestSoFar.vmc) bestSoFar = { bearing, vmc, twa };
    }
    return bestSoFar;
  };
  const [port, stbd] = [bestOnTack(1), bestOnTack(-1)];
  return {
    portBearing: port.bearing,
    stbdBearing: stbd.bearing,
    portVmc: port.vmc,
    stbdVmc: stbd.vmc,
    portTwa: port.twa,
    stbdTwa: stbd.twa,
    bestVmc: Math.max(port.vmc, stbd.vmc),
  };
}
