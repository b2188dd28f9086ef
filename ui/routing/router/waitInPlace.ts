import { haversineNm, initialBearingDeg, placeOnLeg } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { speedAlong } from './alongWay';
import { isBearableBetween, NO_LEG, type Reached, type Voyage } from './reached';
import { isTooRough, type Motion } from './sailing';
import { streamsWithin } from './tidalStreams';

/** Who sails so little longer than she must steers badly, but doesn't wait. */
const LEAST_HOURS = 2;
/**
 * Of two stretches that lose about the same time, the shorter is sailed anew: each of its hours counts so much. But who can
 * wait before the departure does.
 */
const WORTH = 0.05;
/** The search sails along the very edge of bad weather. Who waits may arrive so much later, to meet no more of it. */
const LATER_HOURS = [0, 0.5, 1, 2, 3];

interface Stretch {
  from: Reached;
  /** The index of its end among the places. */
  until: number;
  /** Without its waits. */
  sailedHours: number;
  lostHours: number;
}

/**
 * The stretches that take much longer than the straight way, waits apart: for each place the worst that begins there, and
 * the worst that ends there.
 */
function slowStretches(places: readonly Reached[], { boat }: Voyage): Stretch[] {
  const worst = new Map<string, Stretch>();
  const keep = (key: string, stretch: Stretch) => {
    if (stretch.lostHours > (worst.get(key)?.lostHours ?? LEAST_HOURS)) worst.set(key, stretch);
  };
  for (const [i, from] of places.entries()) {
    let waited = 0;
    for (let until = i + 1; until < places.length; until++) {
      const { lat, lng, time, leg } = places[until] as Reached;
      if (leg.speed === 0) waited += leg.hours;
      const hours = (time - from.time) / HOUR_MS;
      const course = initialBearingDeg(from.lat, from.lng, lat, lng);
      const straight = haversineNm(from.lat, from.lng, lat, lng) / boat.madeGood(from.at, course);
      const sailedHours = hours - waited;
      const lostHours = sailedHours - straight - (i > 0 ? WORTH * hours : 0);
      if (lostHours <= LEAST_HOURS) continue;
      const stretch = { from, until, sailedHours, lostHours };
      keep(`from ${i}`, stretch);
      keep(`until ${until}`, stretch);
    }
  }
  return [...worst.values()].sort((a, b) => b.lostHours - a.lostHours);
}

/**
 * Waits, then sails straight to a place so as to be there at its time. Null where weather, land or a tidal stream is in the
 * way.
 */
function waitedFor(from: Reached, to: Reached, voyage: Voyage): Reached[] | null {
  const { boat, stepHours, conditionsAt, streams, limits, isBlocked } = voyage;
  if (isBlocked(from.lat, from.lng, to.lat, to.lng)) return null;
  const nm = haversineNm(from.lat, from.lng, to.lat, to.lng);
  const motion: Motion = { speed: 0, northKn: 0, eastKn: 0, twa: 0, motoring: false };
  /** From the last to the first, each with the leg that leads on from it. */
  const sailed: Pick<Reached, 'lat' | 'lng' | 'time' | 'at' | 'leg' | 'sailedNm'>[] = [];
  let { lat, lng, time } = to;
  for (let left = nm; left > 0; ) {
    const at = conditionsAt(lat, lng, time - (stepHours * HOUR_MS) / 2);
    if (!at || isTooRough(at, limits) || streamsWithin(streams, { lat, lng }, boat.fastest * stepHours))
      return null;
    const headingDeg = initialBearingDeg(from.lat, from.lng, to.lat, to.lng);
    boat.follow(motion, headingDeg, at);
    const madeGood = speedAlong(motion, headingDeg);
    if (madeGood <= 0) return null;
    const distanceNm = Math.min(left, madeGood * stepHours);
    const hours = distanceNm / madeGood;
    const next = { lat, lng, time };
    left -= distanceNm;
    ({ lat, lng } = left > 0 ? placeOnLeg(from, to, left / nm) : from);
    time -= hours * HOUR_MS;
    if (time <= from.time || !isBearableBetween(voyage, { lat, lng, time }, next)) return null;
    const { speed, twa, motoring } = motion;
    const leg = { hours, distanceNm, speed, twa, motoring, headingDeg, turns: [] };
    sailed.push({ lat, lng, time, at, leg, sailedNm: from.sailedNm + left });
  }
  if (!isBearableBetween(voyage, from, { ...from, time })) return null;
  const hours = (time - from.time) / HOUR_MS;
  let leg = { ...NO_LEG, hours, headingDeg: from.leg.headingDeg };
  let parent = from;
  const places = sailed.reverse().map((place): Reached => {
    parent = { ...from, ...place, leg, parent };
    leg = place.leg;
    return parent;
  });
  return [...places, { ...to, leg, parent, sailedNm: from.sailedNm + nm }];
}

const worstSafety = (places: readonly Reached[]) => Math.min(...places.map(({ at }) => at.safety));

function firstOf<T, Found>(list: readonly T[], find: (item: T) => Found | null): Found | null {
  for (const item of list) {
    const found = find(item);
    if (found) return found;
  }
  return null;
}

/** Whether a boat that were everywhere so much earlier would meet weather beyond her limits. */
const isTooEarly = (places: readonly Reached[], byMs: number, voyage: Voyage) =>
  places.some((to, i) => {
    const from = places[i - 1];
    const [begin, end] = [from, to].map((place) => place && { ...place, time: place.time - byMs });
    return begin && end && !isBearableBetween(voyage, begin, end);
  });

/**
 * Where it costs no time, the search lets a boat that bad weather holds sail to and fro until it has passed. Nobody does
 * that: here she waits instead, arrives at about the same time, and meets nothing worse. A way that is merely not the
 * shortest stays as it is. Each change saves hours of sailing, so there is a last one.
 */
export function waitInPlace(end: Reached, voyage: Voyage): Reached {
  const places: Reached[] = [];
  for (let place: Reached | null = end; place; place = place.parent) places.unshift(place);
  for (const { from, until, sailedHours } of slowStretches(places, voyage)) {
    const to = places[until] as Reached;
    const rest = places.slice(until + 1);
    const safety = worstSafety(places.slice(places.indexOf(from), until + 1));
    const anew = firstOf(rest.length > 0 ? [0] : LATER_HOURS, (hours) => {
      const time = to.time + hours * HOUR_MS;
      const at = voyage.conditionsAt(to.lat, to.lng, time) ?? to.at;
      const found = waitedFor(from, { ...to, time, at }, voyage);
      return found && worstSafety(found) >= safety ? found : null;
    });
    const [goesOn, arrives] = [anew?.[0], anew?.at(-1)];
    if (!anew || !goesOn || !arrives) continue;
    const savedHours = sailedHours - (arrives.time - goesOn.time) / HOUR_MS;
    if (savedHours < LEAST_HOURS) continue;
    if (!isTooEarly([...anew, ...rest], goesOn.time - from.time, voyage)) continue;
    const savedNm = to.sailedNm - arrives.sailedNm;
    const changed = rest.reduce(
      (parent, place) => ({ ...place, parent, sailedNm: place.sailedNm - savedNm }),
      arrives,
    );
    return waitInPlace(changed, voyage);
  }
  return end;
}
