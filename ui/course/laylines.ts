import { degToRad, directionOf, normalizeAngle180, RAD } from '../../common/angles';
import { destinationPointNm, haversineNm, initialBearingDeg, type LatLng } from '../../common/sphere';
import { bestVmcHeadings, type Polar, polarSpeed } from '../routing/polar/polar';
import type { Current } from '../weather/passage/weatherGrid';

/** Knots, and degrees that the wind comes from. */
export interface MarkWind {
  speedKn: number;
  fromDeg: number;
  /** Null is unknown. */
  current: Current | null;
}

export interface Layline {
  tack: 'port' | 'starboard';
  /** Drawn from the mark, against the boat's track over ground. */
  bearing: number;
  twa: number;
  /** Speed made good towards the mark; null without a polar. */
  vmc: number | null;
  /** The boat sails it with the wind from abaft. */
  isGybe: boolean;
}

/** How the boat comes to a mark. */
export interface WayToMark {
  /** `fetched` on one tack; `none` against the current; `calm` when it is too light to sail. */
  how: 'upwind' | 'downwind' | 'fetched' | 'none' | 'calm';
  /** The tracks that end at the mark on either tack, where it takes two of them to get there. */
  lines: Layline[];
}

const LAYLINE_FALLBACK_UPWIND_TWA = 45;
const LAYLINE_FALLBACK_DOWNWIND_TWA = 150;

/** For an unknown boat: its angles only, as it says nothing of speeds. */
const ANY_BOAT: Polar = {
  name: '',
  tws: [0],
  twa: [LAYLINE_FALLBACK_UPWIND_TWA, LAYLINE_FALLBACK_DOWNWIND_TWA],
  speeds: [[1], [1]],
};

/** A velocity over ground: knots to the north and to the east. */
type Velocity = readonly [north: number, east: number];

const velocity = (knots: number, degrees: number): Velocity => [
  knots * Math.cos(degToRad(degrees)),
  knots * Math.sin(degToRad(degrees)),
];

/** Positive when `b` points to the right of `a`. */
const turn = ([aNorth, aEast]: Velocity, [bNorth, bEast]: Velocity) => aNorth * bEast - aEast * bNorth;

/**
 * Sails once round the compass at the speeds of the polar, from the best angle to windward to the best one to leeward on
 * port tack, and back on starboard. The leg's course lies between two of these tracks. When they are the two closest to
 * the wind, or the two farthest from it, the boat needs both tacks; between others it can steer for the mark.
 */
export function wayToMark(polar: Polar | null, legBearing: number, wind: MarkWind): WayToMark {
  const boat = polar?.tws.length ? polar : ANY_BOAT;
  const current = boat === ANY_BOAT ? null : wind.current;
  const best = (made: number) => bestVmcHeadings(boat, wind.speedKn, wind.fromDeg, made);
  const [upwind, downwind] = [best(wind.fromDeg + 180), best(wind.fromDeg)];
  if (wind.speedKn < 1 || !Number.isFinite(upwind.bestVmc)) return { how: 'calm', lines: [] };
  const [closest, farthest] = [upwind.portTwa, downwind.portTwa];
  const angles = [closest, ...boat.twa.filter((twa) => twa > closest && twa < farthest), farthest];

  const [setNorth, setEast] = velocity(current?.velocity ?? 0, current?.direction ?? 0);
  const sail = (tack: Layline['tack'], twa: number) => {
    const heading = wind.fromDeg + (tack === 'port' ? twa : -twa);
    const [north, east] = velocity(polarSpeed(boat, twa, wind.speedKn), heading);
    return { tack, twa, track: [north + setNorth, east + setEast] as const };
  };
  const tracks = [
    ...angles.map((twa) => sail('port', twa)),
    ...angles.toReversed().map((twa) => sail('starboard', twa)),
  ];
  const leg = velocity(1, legBearing);
  const at = tracks.findIndex(({ track }, i) => {
    const next = (tracks[(i + 1) % tracks.length] as (typeof tracks)[0]).track;
    return turn(track, next) > 0 && turn(track, leg) >= 0 && turn(leg, next) > 0;
  });
  if (at < 0) return { how: 'none', lines: [] };
  const isUpwind = at === tracks.length - 1;
  if (!isUpwind && at !== angles.length - 1) return { how: 'fetched', lines: [] };
  const lines = [
    sail('port', isUpwind ? closest : farthest),
    sail('starboard', isUpwind ? closest : farthest),
  ];
  return {
    how: isUpwind ? 'upwind' : 'downwind',
    lines: lines.map(({ tack, twa, track: [north, east] }) => ({
      tack,
      twa,
      isGybe: !isUpwind,
      bearing: directionOf(-east, -north),
      vmc: boat === ANY_BOAT ? null : north * leg[0] + east * leg[1],
    })),
  };
}

/** Miles from the line to the boat; positive when it lies to the right of the line's direction. */
export function laylineCrossTrackNm(mark: LatLng, lineBearing: number, boat: LatLng): number {
  const bearing = initialBearingDeg(mark.lat, mark.lng, boat.lat, boat.lng);
  return haversineNm(mark.lat, mark.lng, boat.lat, boat.lng) * Math.sin((bearing - lineBearing) * RAD);
}

export interface LaylineApproach {
  /** The nearest place on the line. */
  foot: LatLng;
  awayNm: number;
  /** The boat has gone past the line, and could have tacked before. */
  hasOverstood: boolean;
}

/** Where the boat stands to a layline; null when it is far from it, or on it. The other one tells its inner side. */
export function approachTo(
  mark: LatLng,
  { bearing }: Pick<Layline, 'bearing'>,
  other: Pick<Layline, 'bearing'>,
  boat: LatLng,
): LaylineApproach | null {
  const cross = laylineCrossTrackNm(mark, bearing, boat);
  const awayNm = Math.abs(cross);
  if (awayNm > 10 || awayNm < 0.02) return null;
  const distance = haversineNm(mark.lat, mark.lng, boat.lat, boat.lng);
  const fromMark = initialBearingDeg(mark.lat, mark.lng, boat.lat, boat.lng);
  const along = distance * Math.cos((fromMark - bearing) * RAD);
  const [lat, lng] = destinationPointNm(mark.lat, mark.lng, bearing, Math.max(0, along));
  // Between the two lines a boat still has to sail to one of them.
  const between = normalizeAngle180(other.bearing - bearing);
  return { foot: { lat, lng }, awayNm, hasOverstood: along > 0 && cross * between < 0 };
}
