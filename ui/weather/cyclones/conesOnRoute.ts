import { type KeepOut, legTouches } from '../../../common/land/keepOut';
import { boxAround, type LatLng, offLegNm, placeOnLeg, shiftsIntoView } from '../../../common/sphere';
import type { Cone, Cyclone, CycloneRun } from './cyclone';

type Leg = readonly [from: LatLng, to: LatLng];

/** The legs of a route. A single waypoint gives a leg without length. */
const legsOf = (way: readonly LatLng[]): Leg[] =>
  way.length === 1
    ? [[way[0] as LatLng, way[0] as LatLng]]
    : way.slice(1).map((to, i) => [way[i] as LatLng, to]);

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

/** Finds by bisection where a leg enters a cone. */
function entryOf(cone: Cone, [from, to]: Leg): LatLng {
  if (meets(cone, [from, from])) return from;
  let outside = 0;
  let inside = 1;
  for (let i = 0; i < BISECTIONS; i++) {
    const middle = (outside + inside) / 2;
    if (meets(cone, [from, placeOnLeg(from, to, middle)])) inside = middle;
    else outside = middle;
  }
  return placeOnLeg(from, to, inside);
}

/** A route's entry into the forecast cone of a cyclone. */
export interface Crossing {
  cone: Cone;
  /** Null when the list of cyclones lacks it. */
  cyclone: Cyclone | null;
  /** Where the route enters the cone. */
  entry: LatLng;
}

/** The places where a route enters forecast cones, at most one for each cyclone. */
export function crossingsOf(
  { cones, cyclones }: Pick<CycloneRun, 'cones' | 'cyclones'>,
  way: readonly LatLng[],
) {
  const crossings = new Map<Cone | string, Crossing>();
  const legs = legsOf(way);
  for (const cone of cones) {
    const key = cone.cycloneId || cone;
    if (crossings.has(key)) continue;
    const leg = legsNear(cone, legs).find((candidate) => meets(cone, candidate));
    const cyclone = cyclones.find(({ id }) => id === cone.cycloneId) ?? null;
    if (leg) crossings.set(key, { cone, cyclone, entry: entryOf(cone, leg) });
  }
  return [...crossings.values()];
}

/** Maximum distance that a cyclone travels in the five days of a forecast. */
const MAX_TRAVEL_NM = 1500;

/** The cyclones near a route that have no forecast cone, so that a crossing can't be ruled out. */
export function cyclonesWithoutCone(
  { cones, cyclones }: Pick<CycloneRun, 'cones' | 'cyclones'>,
  way: readonly LatLng[],
): Cyclone[] {
  const legs = legsOf(way);
  return cyclones.filter(
    ({ id, positions }) =>
      !cones.some(({ cycloneId }) => cycloneId === id) &&
      positions.some((position) => legs.some((leg) => Math.abs(offLegNm(position, ...leg)) < MAX_TRAVEL_NM)),
  );
}
