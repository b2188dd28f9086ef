import { legLengthNm, placeOnLeg } from '../../../common/sphere';
import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import type { PlaceOnWay } from './conesOnRoute';
import type { Cyclone } from './cyclone';

type PlaceInTime = Required<PlaceOnWay>;

/** The least distance between a boat and the centre of a cyclone that she comes too near to. */
export interface NearPass {
  name: string;
  /** To the hour: a forecast knows no better. */
  atMs: number;
  nm: number;
}

/** The radius around a forecast centre to stay out of: the storm's own, and the forecast's error, which grows day by day. */
const radiusNm = (daysAhead: number) => Math.min(500, 100 + 100 * daysAhead);

/** The known places of a cyclone's centre. One without a forecast stays where it is for a day. */
function knownTrack({ positions }: Cyclone, nowMs: number): PlaceInTime[] {
  const track = positions.flatMap(({ lat, lng, timeMs }) =>
    timeMs === null ? [] : { lat, lng, time: timeMs },
  );
  const last = track.at(-1);
  return last && last.time <= nowMs ? [...track, { ...last, time: last.time + DAY_MS }] : track;
}

const between = (from: PlaceInTime, to: PlaceInTime, part: number): PlaceInTime => ({
  ...placeOnLeg(from, to, part),
  time: from.time + part * (to.time - from.time),
});

/** The places of a way, with others between them, so that there is one at least every hour. */
const hourlyPlaces = (way: readonly PlaceInTime[]): PlaceInTime[] =>
  way.flatMap((to, i) => {
    const from = way[i - 1];
    if (!from) return [to];
    const parts = Math.max(1, Math.ceil((to.time - from.time) / HOUR_MS));
    return Array.from({ length: parts }, (_, part) => between(from, to, (part + 1) / parts));
  });

/**
 * Where a boat comes too near to a cyclone: to its forecast place at the hour when she is there. Null if she doesn't, or if no place is
 * known for these hours.
 */
export function nearPassOn(
  way: readonly PlaceInTime[],
  cyclones: readonly Cyclone[],
  nowMs: number,
): NearPass | null {
  let nearest: NearPass | null = null;
  const places = cyclones.length > 0 ? hourlyPlaces(way) : [];
  for (const cyclone of cyclones) {
    const track = knownTrack(cyclone, nowMs);
    const [measured] = track;
    for (const boat of places) {
      const next = track.findIndex(({ time }) => time > boat.time);
      const [from, to] = [track[next - 1], track[next]];
      if (!measured || !from || !to) continue;
      const centre = between(from, to, (boat.time - from.time) / (to.time - from.time));
      const nm = legLengthNm(boat, centre);
      const isNear = nm <= radiusNm((boat.time - measured.time) / DAY_MS);
      if (isNear && nm < (nearest?.nm ?? Number.POSITIVE_INFINITY))
        nearest = { name: cyclone.name, atMs: Math.round(boat.time / HOUR_MS) * HOUR_MS, nm };
    }
  }
  return nearest;
}
