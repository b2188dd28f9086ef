import { directionOf, RAD } from '../../../common/angles';
import { haversineNm, type LatLng, placeOnLeg } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { flowAt, hasStreamNear, type StreamTable } from '../../ocean/streams/streamField';
import { STREAM_REACH_NM } from '../../ocean/streams/tidalStation';
import type { Conditions } from './sailing';

/** Miles in a degree of latitude. */
const DEGREE_NM = 3440.065 * RAD;

/** A tidal stream is narrow and turns within hours: near one, a step is sailed in pieces as short as this. */
export const PIECE_HOURS = 1 / 6;

/** The streams that a boat can meet within a step; null where there are none, which is nearly everywhere. */
export const streamsWithin = (streams: StreamTable | null, from: LatLng, nm: number) =>
  streams && hasStreamNear(streams, from, nm) ? streams : null;

/** The conditions with the tidal stream in place of the grid's current, where one is known. */
export function inStream(
  at: Conditions,
  streams: StreamTable,
  lat: number,
  lng: number,
  timeMs: number,
): Conditions {
  const flow = flowAt(streams, lat, lng, timeMs);
  if (!flow) return at;
  const { northKn, eastKn } = flow;
  const current = {
    speed: Math.hypot(northKn, eastKn),
    direction: directionOf(eastKn, northKn),
    source: 'tidal' as const,
  };
  return { ...at, current };
}

/** How far north and east a boat gets that keeps her heading while the stream below her changes. */
export function carried(
  streams: StreamTable,
  from: LatLng & { time: number; at: Conditions },
  { northKn, eastKn }: { northKn: number; eastKn: number },
  hours: number,
): { x: number; y: number } {
  const { speed, direction } = from.at.current;
  const drift = { northKn: speed * Math.cos(direction * RAD), eastKn: speed * Math.sin(direction * RAD) };
  const [north, east] = [northKn - drift.northKn, eastKn - drift.eastKn]; // through the water
  const pieces = Math.ceil(hours / PIECE_HOURS);
  const piece = hours / pieces;
  const cos = Math.cos(from.lat * RAD);
  let [x, y] = [0, 0];
  for (let i = 0; i < pieces; i++) {
    const time = from.time + (i + 0.5) * piece * HOUR_MS;
    const flow = flowAt(streams, from.lat + y / DEGREE_NM, from.lng + x / DEGREE_NM / cos, time) ?? drift;
    y += (north + flow.northKn) * piece;
    x += (east + flow.eastKn) * piece;
  }
  return { x, y };
}

/** Of a boat that sails through a stream's reach. */
const USUAL_KN = 6;
const MOST_COUNTED = 3;

/** How many hours the streams can save on a passage at the most: its strongest ones, met at their best. */
export function hoursSaved({ north, east, steps, lats }: StreamTable): number {
  const savings = Array.from(lats, (_, station) => {
    let most = 0;
    for (let i = station * steps; i < (station + 1) * steps; i++) {
      const knots = Math.hypot(north[i] as number, east[i] as number);
      if (knots > most) most = knots;
    }
    return 2 * STREAM_REACH_NM * (1 / USUAL_KN - 1 / (USUAL_KN + most));
  });
  return savings
    .sort((a, b) => b - a)
    .slice(0, MOST_COUNTED)
    .reduce((sum, hours) => sum + hours, 0);
}

/** The stations whose streams a boat met; a fast one is through within a leg. */
export function streamsOn(track: readonly (LatLng & { time: number })[], streams: StreamTable): string[] {
  const names = track.slice(1).flatMap((to, i) => {
    const from = track[i] as (typeof track)[number];
    const hours = (to.time - from.time) / HOUR_MS;
    const pieces = Math.max(1, Math.ceil(hours / PIECE_HOURS));
    return Array.from({ length: pieces }, (_, piece) => {
      const { lat, lng } = placeOnLeg(from, to, piece / pieces);
      return flowAt(streams, lat, lng, from.time + (piece / pieces) * hours * HOUR_MS)?.name ?? [];
    }).flat();
  });
  return [...new Set(names)];
}

/**
 * A route that passes a station at more than this, and so much farther off than the direct way, goes round its
 * stream.
 */
const ROUND_NM = STREAM_REACH_NM / 2;
const FARTHER_NM = 1;

/** Where a line comes nearest to a place, to a mile. */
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
 * The stations whose streams the direct way goes through and a route goes round, through water that no other station
 * knows. It counts as still there, but a strong stream doesn't end where nobody predicts it: what such a route saves
 * isn't known.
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
    if (!passed.place || passed.nm <= Math.max(ROUND_NM, nm + FARTHER_NM)) return false;
    const { lat, lng } = passed.place;
    return !stations.some(
      (other) => other !== station && haversineNm(lat, lng, other.lat, other.lng) <= ROUND_NM,
    );
  });
  return [...new Set(goneRound.map(({ name }) => name))];
}
