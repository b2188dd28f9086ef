import { type KeepOut, legTouches } from '../../../common/land/keepOut';
import { boxAround, type LatLng, offLegNm, placeOnLeg, shiftsIntoView } from '../../../common/sphere';
import type { Cone, Cyclone, CycloneRun } from './cyclone';

type Leg = readonly [from: LatLng, to: LatLng];

/** A route of one mark is a leg without length. */
const legsOf = (way: readonly LatLng[]): Leg[] =>
  way.length === 1
    ? [[way[0] as LatLng, way[0] as LatLng]]
    : way.slice(1).map((to, i) => [way[i] as LatLng, to]);

/** Whether a leg lies in a hole from one end to the other. */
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

/** The legs near enough to a cone to be tested: an imported track has thousands, and a cone as many corners. */
function legsNear({ polygons }: Cone, legs: readonly Leg[]): Leg[] {
  const cone = boxAround(polygons.flatMap(([outline = []]) => outline));
  return legs.filter((leg) => {
    const box = boxAround(leg);
    if (!cone || !box || box.south > cone.north || box.north < cone.south) return false;
    return shiftsIntoView(cone, box.west, box.east).length > 0;
  });
}

/** Halvings that find the place on a leg to some yards. */
const HALVINGS = 20;

/** Where a leg that meets a cone enters it. */
function entryOf(cone: Cone, [from, to]: Leg): LatLng {
  let [outside, inside] = [0, 1];
  if (meets(cone, [from, from])) return from;
  for (let i = 0; i < HALVINGS; i++) {
    const middle = (outside + inside) / 2;
    if (meets(cone, [from, placeOnLeg(from, to, middle)])) inside = middle;
    else outside = middle;
  }
  return placeOnLeg(from, to, inside);
}

export interface Crossing {
  cone: Cone;
  /** Null when only its cone has come. */
  cyclone: Cyclone | null;
  /** Where the route enters the cone. */
  at: LatLng;
}

/** The cyclones whose forecast cone a route meets, each once. */
export function crossingsOf(
  { cones, cyclones }: Pick<CycloneRun, 'cones' | 'cyclones'>,
  way: readonly LatLng[],
) {
  const crossings = new Map<Cone | string, Crossing>();
  const legs = legsOf(way);
  for (const cone of cones) {
    const key = cone.cycloneId || cone;
    const leg = crossings.has(key) ? undefined : legsNear(cone, legs).find((one) => meets(cone, one));
    const cyclone = cyclones.find(({ id }) => id === cone.cycloneId) ?? null;
    if (leg) crossings.set(key, { cone, cyclone, at: entryOf(cone, leg) });
  }
  return [...crossings.values()];
}

/** As far as a fast cyclone gets in the five days of a forecast. */
const FARTHEST_NM = 1500;

/** The cyclones near enough to matter to a route for which no cone has come: nobody knows whether they will meet it. */
export function unjudgedOn(
  { cones, cyclones }: Pick<CycloneRun, 'cones' | 'cyclones'>,
  way: readonly LatLng[],
): Cyclone[] {
  const legs = legsOf(way);
  return cyclones.filter(
    ({ id, positions }) =>
      !cones.some(({ cycloneId }) => cycloneId === id) &&
      positions.some((at) => legs.some((leg) => Math.abs(offLegNm(at, ...leg)) < FARTHEST_NM)),
  );
}
