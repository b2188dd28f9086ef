import { type KeepOut, legTouches } from '../../../common/land/keepOut';
import { boxAround, type LatLng, offLegNm, placeOnLeg, shiftsIntoView } from '../../../common/sphere';
import { DAY_MS } from '../../../common/utcTime';
import type { Cone, Cyclone, CycloneRun } from './cyclone';

/** A place on a way, and when the boat is there, if that is known. */
export interface PlaceOnWay extends LatLng {
  time?: number;
}

type Leg = readonly [from: PlaceOnWay, to: PlaceOnWay];

/** The legs of a route. A single waypoint gives a leg without length. */
const legsOf = (way: readonly PlaceOnWay[]): Leg[] =>
  way.length === 1
    ? [[way[0] as PlaceOnWay, way[0] as PlaceOnWay]]
    : way.slice(1).map((to, i) => [way[i] as PlaceOnWay, to]);

/** Whether the whole of a leg lies in a hole of the cone. */
function liesIn(hole: KeepOut, [from, to]: Leg): boolean {
  const meetsEdge = hole.some((corner, i) =>
    legTouches([corner, hole[(i + 1) % hole.length] as LatLng], from, to),
  );
  return !meetsEdge && legTouches(hole, from, to);
}

const meets = ({ polygons }: Cone, leg: Leg) =>
  polygons.some(
    ([outline = [], ...holes]) => legTouches(outline, ...leg) && !holes.some((hole) => liesIn(hole, leg)),
  );

/**
 * The legs whose bounding box overlaps that of the cone. Only these need the exact test, which is slow: a route can have
 * thousands of legs, and a cone as many corners.
 */
function legsNear({ polygons }: Cone, legs: readonly Leg[]): Leg[] {
  const cone = boxAround(polygons.flatMap(([outline = []]) => outline));
  return legs.filter((leg) => {
    const box = boxAround(leg);
    if (!cone || !box || box.south > cone.north || box.north < cone.south) return false;
    return shiftsIntoView(cone, box.west, box.east).length > 0;
  });
}

/** Number of halvings. Even on the longest leg they find a position to within 20 metres. */
const BISECTIONS = 20;

/** Finds by bisection where a leg enters a cone, and when if that is known. */
function entryOf(cone: Cone, [from, to]: Leg): PlaceOnWay {
  if (meets(cone, [from, from])) return from;
  let outside = 0;
  let inside = 1;
  for (let i = 0; i < BISECTIONS; i++) {
    const middle = (outside + inside) / 2;
    if (meets(cone, [from, placeOnLeg(from, to, middle)])) inside = middle;
    else outside = middle;
  }
  const time = (from.time ?? Number.NaN) + inside * ((to.time ?? Number.NaN) - (from.time ?? Number.NaN));
  return { ...placeOnLeg(from, to, inside), ...(Number.isFinite(time) && { time }) };
}

/** A route's entry into the forecast cone of a cyclone. */
export interface Crossing {
  cone: Cone;
  /** Null when the list of cyclones lacks it. */
  cyclone: Cyclone | null;
  /** Where the route enters the cone. */
  entry: PlaceOnWay;
}

type Cyclones = Pick<CycloneRun, 'cones' | 'cyclones'>;

/** When the forecast of a cyclone ends: its cone says nothing of later days. */
const forecastEndMs = (cyclone: Cyclone | null) =>
  cyclone?.positions.at(-1)?.timeMs ?? Number.POSITIVE_INFINITY;

/**
 * The places where a way enters forecast cones, at most one for each cyclone. A boat that is there only after the end of the
 * cyclone's forecast doesn't count.
 */
export function crossingsOf({ cones, cyclones }: Cyclones, way: readonly PlaceOnWay[]): Crossing[] {
  const crossings = new Map<Cone | string, Crossing>();
  const legs = legsOf(way);
  for (const cone of cones) {
    const key = cone.cycloneId || cone;
    if (crossings.has(key)) continue;
    const cyclone = cyclones.find(({ id }) => id === cone.cycloneId) ?? null;
    const inTime = legs.filter(([{ time = 0 }]) => time <= forecastEndMs(cyclone));
    const leg = legsNear(cone, inTime).find((candidate) => meets(cone, candidate));
    if (leg) crossings.set(key, { cone, cyclone, entry: entryOf(cone, leg) });
  }
  return [...crossings.values()];
}

/** Maximum distance that a cyclone travels in the five days of a forecast. */
const MAX_TRAVEL_NM = 1500;
const MAX_TRAVEL_DAYS = 5;

const isWithin = (nm: number, position: LatLng, leg: Leg) => Math.abs(offLegNm(position, ...leg)) < nm;

/** The cyclones near a way that have no forecast cone, so that a crossing can't be ruled out. */
export function cyclonesWithoutCone({ cones, cyclones }: Cyclones, way: readonly PlaceOnWay[]): Cyclone[] {
  const legs = legsOf(way);
  return cyclones.filter(
    ({ id, positions }) =>
      !cones.some(({ cycloneId }) => cycloneId === id) &&
      positions.some((position) => legs.some((leg) => isWithin(MAX_TRAVEL_NM, position, leg))),
  );
}

/** The cyclones that can reach the boat after the end of their forecasts. */
export function cyclonesAfterForecast({ cyclones }: Cyclones, way: readonly PlaceOnWay[]): Cyclone[] {
  const legs = legsOf(way);
  return cyclones.filter((cyclone) => {
    const last = cyclone.positions.at(-1);
    return legs.some((leg) => {
      const daysAfter = ((leg[0].time ?? 0) - forecastEndMs(cyclone)) / DAY_MS;
      // The last position is itself uncertain, by about a day's travel.
      const travelNm = (MAX_TRAVEL_NM * Math.min(MAX_TRAVEL_DAYS, 1 + daysAfter)) / MAX_TRAVEL_DAYS;
      return last && daysAfter > 0 && isWithin(travelNm, last, leg);
    });
  });
}
