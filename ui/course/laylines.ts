import { degToRad, directionOf, normalizeAngle180, RAD } from '../../common/angles';
import { destinationPointNm, haversineNm, initialBearingDeg, type LatLng } from '../../common/sphere';
import { bestVmcHeadings, type Polar, polarSpeed } from '../routing/polar/polar';
import type { Current } from '../weather/passage/weatherGrid';

/** Wind and current at a mark. */
export interface MarkWind {
  speedKn: number;
  /** Degrees true that the wind comes from. */
  fromDeg: number;
  /** Null while unknown. */
  current: Current | null;
}

/** The track over ground on which the boat reaches a mark without another tack or gybe. */
export interface Layline {
  tack: 'port' | 'starboard';
  /** From the mark towards the boat, opposite to the track. */
  bearing: number;
  twa: number;
  /** Speed made good towards the mark; null without a polar. */
  vmc: number | null;
  /** The leg is to leeward: the boat gybes onto this line. */
  isGybe: boolean;
}

/** How the boat sails to a mark. */
export interface WayToMark {
  /**
   * `upwind` and `downwind` take both tacks, `fetched` a single one. `none`: the current is too strong. `calm`: there is
   * too little wind.
   */
  result: 'upwind' | 'downwind' | 'fetched' | 'none' | 'calm';
  /** The two laylines, port tack first; empty unless both tacks are needed. */
  lines: Layline[];
}

const LAYLINE_FALLBACK_UPWIND_TWA = 45;
const LAYLINE_FALLBACK_DOWNWIND_TWA = 150;

/** Replaces a missing polar. Only its angles are used, since the speeds are made up. */
const ANY_BOAT: Polar = {
  name: '',
  tws: [0],
  twa: [LAYLINE_FALLBACK_UPWIND_TWA, LAYLINE_FALLBACK_DOWNWIND_TWA],
  speeds: [[1], [1]],
};

/** A velocity in knots, split into its northward and its eastward part. */
type Velocity = readonly [north: number, east: number];

const velocity = (knots: number, degrees: number): Velocity => [
  knots * Math.cos(degToRad(degrees)),
  knots * Math.sin(degToRad(degrees)),
];

/** Cross product: positive when `b` points to the right of `a`. */
const cross = ([aNorth, aEast]: Velocity, [bNorth, bEast]: Velocity) => aNorth * bEast - aEast * bNorth;

/** Finds how a boat with this polar sails to a mark: with tacks, with gybes, or straight. */
export function wayToMark(polar: Polar | null, legBearing: number, wind: MarkWind): WayToMark {
  const boat = polar?.tws.length ? polar : ANY_BOAT;
  const current = boat === ANY_BOAT ? null : wind.current;
  // The last argument is the bearing from the mark to the boat, which is to leeward of the mark when it has to beat, and to
  // windward when it runs.
  const upwind = bestVmcHeadings(boat, wind.speedKn, wind.fromDeg, wind.fromDeg + 180);
  const downwind = bestVmcHeadings(boat, wind.speedKn, wind.fromDeg, wind.fromDeg);
  if (wind.speedKn < 1 || !Number.isFinite(upwind.bestVmc)) return { result: 'calm', lines: [] };
  const minTwa = upwind.portTwa;
  const maxTwa = downwind.portTwa;
  const angles = [minTwa, ...boat.twa.filter((twa) => twa > minTwa && twa < maxTwa), maxTwa];

  const [currentNorth, currentEast] = velocity(current?.velocity ?? 0, current?.direction ?? 0);
  const sail = (tack: Layline['tack'], twa: number) => {
    const heading = wind.fromDeg + (tack === 'port' ? twa : -twa);
    const [north, east] = velocity(polarSpeed(boat, twa, wind.speedKn), heading);
    return { tack, twa, track: [north + currentNorth, east + currentEast] as const };
  };
  // The tracks over ground that the boat can sail, clockwise: on port tack from close to the wind down to leeward, then on
  // starboard tack back up to the wind.
  const tracks = [
    ...angles.map((twa) => sail('port', twa)),
    ...angles.toReversed().map((twa) => sail('starboard', twa)),
  ];
  const leg = velocity(1, legBearing);
  // The leg's course lies between the track with this index and the next one.
  const index = tracks.findIndex(({ track }, i) => {
    const next = (tracks[(i + 1) % tracks.length] as (typeof tracks)[0]).track;
    return cross(track, next) > 0 && cross(track, leg) >= 0 && cross(leg, next) > 0;
  });
  if (index < 0) return { result: 'none', lines: [] };
  const isUpwind = index === tracks.length - 1; // between the last track and the first, too close to the wind: it must tack
  const isDownwind = index === angles.length - 1; // between the last on port tack and the first on starboard: it must gybe
  if (!isUpwind && !isDownwind) return { result: 'fetched', lines: [] };
  const laylineTwa = isUpwind ? minTwa : maxTwa;
  const lines = [sail('port', laylineTwa), sail('starboard', laylineTwa)];
  return {
    result: isUpwind ? 'upwind' : 'downwind',
    lines: lines.map(({ tack, twa, track: [north, east] }) => ({
      tack,
      twa,
      isGybe: !isUpwind,
      bearing: directionOf(-east, -north),
      vmc: boat === ANY_BOAT ? null : north * leg[0] + east * leg[1],
    })),
  };
}

/** Distance of the boat from a layline, in miles; positive when it is to the right of the line as seen from the mark. */
export function laylineCrossTrackNm(mark: LatLng, lineBearing: number, boat: LatLng): number {
  const bearing = initialBearingDeg(mark.lat, mark.lng, boat.lat, boat.lng);
  return haversineNm(mark.lat, mark.lng, boat.lat, boat.lng) * Math.sin((bearing - lineBearing) * RAD);
}

/** Where the boat is relative to a layline. */
export interface LaylineApproach {
  /** Where the boat reaches the line on her other tack; the nearest point on a line that she has overstood. */
  foot: LatLng;
  /** The way there. */
  awayNm: number;
  /** The boat has sailed past the line, and could have tacked earlier. */
  hasOverstood: boolean;
}

/** Compares the boat's position with a layline. Returns null when it is on the line, or more than 10 miles away. */
export function approachTo(
  mark: LatLng,
  { bearing }: Pick<Layline, 'bearing'>,
  otherLine: Pick<Layline, 'bearing'>,
  boat: LatLng,
): LaylineApproach | null {
  const crossTrackNm = laylineCrossTrackNm(mark, bearing, boat);
  const offNm = Math.abs(crossTrackNm);
  if (offNm > 10 || offNm < 0.02) return null;
  const distanceNm = haversineNm(mark.lat, mark.lng, boat.lat, boat.lng);
  const boatBearing = initialBearingDeg(mark.lat, mark.lng, boat.lat, boat.lng);
  const alongNm = distanceNm * Math.cos((boatBearing - bearing) * RAD);
  // On the side of the other line the boat hasn't reached this one yet. She sails to it parallel to the other one.
  const otherLineSide = normalizeAngle180(otherLine.bearing - bearing);
  const hasOverstood = alongNm > 0 && crossTrackNm * otherLineSide < 0;
  const awayNm = hasOverstood ? offNm : offNm / Math.abs(Math.sin(otherLineSide * RAD));
  const footNm = hasOverstood ? alongNm : alongNm - awayNm * Math.cos(otherLineSide * RAD);
  const [lat, lng] = destinationPointNm(mark.lat, mark.lng, bearing, Math.max(0, footNm));
  return { foot: { lat, lng }, awayNm, hasOverstood };
}
