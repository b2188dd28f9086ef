import { RAD } from '../../../common/angles';
import { haversineNm, initialBearingDeg, unwrapLongitude } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { type Landing, type Leg, lookAbout, NO_LEG, type Reached, type Voyage } from './reached';
import type { Motion } from './sailing';
import { inStream, PIECE_HOURS, streamsWithin } from './tidalStreams';

/** Over the ground along a course. */
export const speedAlong = ({ northKn, eastKn }: Motion, courseDeg: number) =>
  northKn * Math.cos(courseDeg * RAD) + eastKn * Math.sin(courseDeg * RAD);

/** Steps from a corner at which the search begins to try making for it directly. */
const NEAR_STEPS = 3;

/**
 * One step at most along the way by water and round its corners: the last miles, and the way through narrow waters.
 * Null where it gains nothing on the fan of headings, the current is too strong, or the weather beyond is unknown.
 */
export function sailAlongWay(from: Reached, voyage: Voyage): { place: Reached; isThere: boolean } | null {
  const { boat, stepHours, isBlocked } = voyage;
  let { lat, lng, corner } = from;
  if (!from.onWay) {
    if (from.toCornerNm >= NEAR_STEPS * boat.fastest * stepHours) return null;
    if (isBlocked(lat, lng, corner.lat, corner.lng)) return null;
  }
  const streams = streamsWithin(voyage.streams, from, boat.fastest * stepHours);
  const motion: Motion = { speed: 0, northKn: 0, eastKn: 0, twa: 0, motoring: false };
  const turns: { lat: number; lng: number; part: number }[] = [];
  let first: Pick<Leg, 'speed' | 'twa' | 'motoring' | 'headingDeg'> | null = null;
  let [left, cost, distanceNm] = [stepHours, from.cost, 0];
  let isThere = false;
  while (left > 0 && !isThere) {
    const nm = haversineNm(lat, lng, corner.lat, corner.lng);
    const course = initialBearingDeg(lat, lng, corner.lat, corner.lng);
    // Within the step a boat may beat up to the corner; beyond, the front finds the tacks.
    const time = from.time + (stepHours - left) * HOUR_MS;
    const at = streams ? inStream(from.at, streams, lat, lng, time) : from.at;
    boat.follow(motion, course, at);
    if (speedAlong(motion, course) * left < nm) boat.steer(motion, course, at);
    const most = streams ? Math.min(left, PIECE_HOURS) : left;
    // Against a stream that is too strong she anchors until it has turned.
    const speed = streams ? Math.max(0, speedAlong(motion, course)) : speedAlong(motion, course);
    if (speed <= 0 && !streams) return null;
    const reaches = speed * most >= nm;
    const hours = reaches ? nm / speed : most;
    const part = reaches ? 1 : (speed * hours) / nm;
    first ??= { speed: motion.speed, twa: motion.twa, motoring: motion.motoring, headingDeg: course };
    cost += hours * boat.hourCounts(from.at, motion.motoring);
    distanceNm += nm * part;
    left -= hours;
    lat += (corner.lat - lat) * part;
    lng += (unwrapLongitude(corner.lng, lng) - lng) * part;
    if (!reaches) continue;
    isThere = corner.next === null;
    if (corner.next) {
      turns.push({ lat, lng, part: stepHours - left });
      corner = corner.next;
    }
  }
  if (!from.onWay && !isThere && turns.length === 0) return null;

  const hours = stepHours - left;
  for (const turn of turns) turn.part /= hours;
  const landing: Landing = {
    lat,
    lng,
    time: from.time + hours * HOUR_MS,
    parent: from,
    leg: { ...(first ?? NO_LEG), hours, distanceNm, turns },
    sailedNm: from.sailedNm + distanceNm,
    cost,
    corner,
    onWay: true,
    tack: from.tack,
  };
  // Who is there needs no weather to go on.
  const place = lookAbout(voyage, landing) ?? (isThere ? lookAbout(voyage, landing, from.at) : null);
  return place && { place, isThere };
}
