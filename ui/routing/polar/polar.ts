import { RAD } from '../../../common/angles';
import { type Bracket, bracketIndex } from './breakpoints';
import type { WaveDeratingTable } from './waveDerating';

/** Sail areas and hull of a boat, as far as its polar's source names them. */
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

/** Boat speeds by true wind angle and true wind speed. Both axes rise. */
export interface Polar {
  name: string;
  /** Knots. */
  tws: number[];
  /** Degrees, 0 to 180. */
  twa: number[];
  /** One row for each angle, in it one speed in knots for each wind speed. */
  speeds: number[][];
  boatSpecs?: BoatSpecs;
  waveDerating?: WaveDeratingTable;
}

/** All of its speeds as one text. Polars with the same one are the same boat, whatever their names. */
export const speedsKey = ({ tws, twa, speeds }: Polar) => JSON.stringify([tws, twa, speeds]);

export const isSameBoat = (one: Polar, other: Polar) => speedsKey(one) === speedsKey(other);

/** The smallest wind angle at which she sails at all; 0 for an empty table. */
export const minimumSailingTwa = ({ twa, speeds }: Polar): number =>
  twa[speeds.findIndex((row) => row.some((speed) => speed > 0))] ?? 0;

function between(row: readonly number[], { low, high, fraction }: Bracket): number {
  const from = row[low] ?? 0;
  return from + ((row[high] ?? 0) - from) * fraction;
}

/** The boat speed at each angle of the polar in one wind: a column of the table between its columns. */
function speedsInWind(polar: Polar, twsKn: number): number[] {
  const wind = bracketIndex(polar.tws, twsKn);
  return polar.speeds.map((row) => between(row, wind));
}

/**
 * Boat speed in knots. In more or less wind than the table has its edge holds. Many tables begin at 40° and end at 150°: no
 * boat sails straight into the wind, and dead before it she makes good no more than at her last angle.
 */
export function polarSpeed(polar: Polar, twaDeg: number, twsKn: number): number {
  const twa = Math.min(180, Math.abs(twaDeg));
  const speed = between(speedsInWind(polar, twsKn), bracketIndex(polar.twa, twa));
  const [first = 0, last = 180] = [polar.twa[0], polar.twa.at(-1)];
  if (twa < first) return (speed * twa) / first;
  return twa > last && last > 90 ? (speed * Math.cos(last * RAD)) / Math.cos(twa * RAD) : speed;
}

/** Speed made good along a course: the boat's and the current's, each projected on it. */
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
 * The two laylines of a mark: bearings of the lines drawn from it towards the boats that fetch it on the
 * fastest angle of either tack.
 */
export function bestVmcHeadings(
  polar: Polar,
  twsKn: number,
  windDirDeg: number,
  targetBearingDeg: number,
  currentSpeedKn = 0,
  currentDirDeg = 0,
): VmcBearings {
  const best = (side: 1 | -1) => {
    let found = { bearing: 0, vmc: Number.NEGATIVE_INFINITY, twa: 45 };
    for (const twa of polar.twa) {
      if (twa < 20 || twa > 170) continue;
      const speed = polarSpeed(polar, twa, twsKn);
      if (speed < 0.5) continue;
      const bearing = (windDirDeg + side * twa + 540) % 360;
      const vmc = projectedSpeedOnCourse(speed, bearing, targetBearingDeg, currentSpeedKn, currentDirDeg);
      if (vmc > found.vmc) found = { bearing, vmc, twa };
    }
    return found;
  };
  const [port, stbd] = [best(1), best(-1)];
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
