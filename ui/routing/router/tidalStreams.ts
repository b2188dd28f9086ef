import { directionOf, RAD } from '../../../common/angles';
import { haversineNm, type LatLng, placeOnLeg } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { flowAt, hasStreamNear, type StreamTable } from '../../ocean/streams/streamField';
import { STREAM_REACH_NM } from '../../ocean/streams/tidalStation';
import type { Moment } from '../isochroneResult';
import type { CurrentSample } from './currents';
import type { Conditions } from './sailing';

// Tidal streams in the route search. During it: how far a stream carries the boat in a step, and an estimate of the time that
// streams can save. Afterwards, for the notices about a route: the stations whose streams it meets or avoids.

/** Miles in a degree of latitude. */
export const DEGREE_NM = 3440.065 * RAD;

/** A tidal stream is narrow and turns within hours, so near one a step is computed in pieces of this length. */
export const PIECE_HOURS = 1 / 6;

/**
 * Maximum length of the legs of a track near a tidal stream. Against one a mile can take an hour: on a longer leg nobody could tell
 * where the boat is when the stream is strongest.
 */
export const STREAM_LEG_NM = 1;

/** Returns the streams if one can be met within this distance; null otherwise, which is nearly everywhere. */
export const streamsWithin = (streams: StreamTable | null, from: LatLng, nm: number) =>
  streams && hasStreamNear(streams, from, nm) ? streams : null;

/** The tidal stream near a station; null elsewhere. */
export function streamAt(
  streams: StreamTable,
  lat: number,
  lng: number,
  timeMs: number,
): CurrentSample | null {
  const flow = flowAt(streams, lat, lng, timeMs);
  if (!flow) return null;
  const { northKn, eastKn } = flow;
  return { speed: Math.hypot(northKn, eastKn), direction: directionOf(eastKn, northKn), source: 'tidal' };
}

/** The conditions with the tidal stream in place of the grid's current, where one is known. */
export function conditionsInStream(
  conditions: Conditions,
  ...where: Parameters<typeof streamAt>
): Conditions {
  const current = streamAt(...where);
  return current ? { ...conditions, current } : conditions;
}

/**
 * Miles east (`x`) and north (`y`) that a boat gets if she keeps her heading while the tidal stream changes. `northKn` and `eastKn`
 * are her speed over the ground at the start. It includes the current there, which is therefore subtracted first.
 */
export function driftInStreams(
  streams: StreamTable,
  from: LatLng & { time: number; conditions: Conditions },
  { northKn, eastKn }: { northKn: number; eastKn: number },
  hours: number,
): { x: number; y: number } {
  const { speed, direction } = from.conditions.current;
  const drift = { northKn: speed * Math.cos(direction * RAD), eastKn: speed * Math.sin(direction * RAD) };
  const northThroughWaterKn = northKn - drift.northKn;
  const eastThroughWaterKn = eastKn - drift.eastKn;
  const pieces = Math.ceil(hours / PIECE_HOURS);
  const pieceHours = hours / pieces;
  const cos = Math.cos(from.lat * RAD);
  let x = 0;
  let y = 0;
  for (let i = 0; i < pieces; i++) {
    const time = from.time + (i + 0.5) * pieceHours * HOUR_MS;
    const flow = flowAt(streams, from.lat + y / DEGREE_NM, from.lng + x / DEGREE_NM / cos, time) ?? drift;
    y += (northThroughWaterKn + flow.northKn) * pieceHours;
    x += (eastThroughWaterKn + flow.eastKn) * pieceHours;
  }
  return { x, y };
}

/** Typical speed through the water, to estimate what a stream can save. */
const TYPICAL_KN = 6;
/** If all streams of a long coast were counted, the search could discard few routes. */
const MAX_STREAMS_COUNTED = 3;

/**
 * Estimates the most hours that tidal streams can save on a passage, as if the boat met the three strongest at their peaks. The
 * search subtracts them from its estimate of the remaining time. A slow boat, or one that meets more streams, can save more.
 */
export function maxHoursSaved({ north, east, steps, lats }: StreamTable): number {
  const savings = Array.from(lats, (_, station) => {
    let maxKn = 0;
    for (let i = station * steps; i < (station + 1) * steps; i++) {
      const knots = Math.hypot(north[i] as number, east[i] as number);
      if (knots > maxKn) maxKn = knots;
    }
    return 2 * STREAM_REACH_NM * (1 / TYPICAL_KN - 1 / (TYPICAL_KN + maxKn));
  });
  return savings
    .sort((a, b) => b - a)
    .slice(0, MAX_STREAMS_COUNTED)
    .reduce((sum, hours) => sum + hours, 0);
}

/** Minimum distance from a station at which a route counts as avoiding its stream. */
const GOES_ROUND_NM = STREAM_REACH_NM / 2;
/** A route that avoids a stream also passes the station at least this much farther off than the direct way. */
const FARTHER_NM = 1;

/** The point of a line that is nearest to a place, accurate to a mile. */
function nearestOn(line: readonly LatLng[], { lat, lng }: LatLng): { place: LatLng | null; nm: number } {
  let place: LatLng | null = null;
  let least = Number.POSITIVE_INFINITY;
  for (const [i, to] of line.slice(1).entries()) {
    const from = line[i] as LatLng;
    const [south, north] = [Math.min(from.lat, to.lat), Math.max(from.lat, to.lat)];
    if ((south - lat) * 60 > least || (lat - north) * 60 > least) continue;
    const parts = Math.ceil(haversineNm(from.lat, from.lng, to.lat, to.lng)) + 1;
    for (let part = 0; part <= parts; part++) {
      const next = placeOnLeg(from, to, part / parts);
      const nm = haversineNm(next.lat, next.lng, lat, lng);
      if (nm < least) [place, least] = [next, nm];
    }
  }
  return { place, nm: least };
}

/**
 * Names of the stations on the direct way that the route passes farther off. Beyond `STREAM_REACH_NM` the router assumes no
 * stream, though it can be strong there, so the time that such a detour saves is unknown.
 */
export function streamsGoneRound(
  direct: readonly LatLng[],
  track: readonly LatLng[],
  { lats, lngs, names }: StreamTable,
): string[] {
  const stations = names.map((name, i) => ({ name, lat: lats[i] as number, lng: lngs[i] as number }));
  const goneRound = stations.filter((station) => {
    const { nm } = nearestOn(direct, station);
    if (nm > STREAM_REACH_NM) return false;
    const passed = nearestOn(track, station);
    if (!passed.place || passed.nm <= Math.max(GOES_ROUND_NM, nm + FARTHER_NM)) return false;
    const { lat, lng } = passed.place;
    return !stations.some(
      (otherStation) =>
        otherStation !== station &&
        haversineNm(lat, lng, otherStation.lat, otherStation.lng) <= GOES_ROUND_NM,
    );
  });
  return [...new Set(goneRound.map(({ name }) => name))];
}

/** Whether a way leads past a station whose predictions could not be loaded up to its end. */
export const lacksStreams = (way: readonly Moment[], { missing }: StreamTable): boolean =>
  missing.some(
    (station) =>
      station.knownUntilMs < (way.at(-1)?.time ?? 0) && nearestOn(way, station).nm <= STREAM_REACH_NM,
  );
