import type { LandTest } from '../../../common/land/landTest';
import { type Box, foldLongitude, haversineNm, type LatLng } from '../../../common/sphere';

/** Each grid holds the places of the wider ones before it, so that what was asked for once serves again. */
const STEPS_DEG = [20, 10, 5, 2.5] as const;
export const WIDEST_STEP_DEG = STEPS_DEG[0];
export const FINEST_STEP_DEG = STEPS_DEG[3];
/** From so near the finest grid is seen: there its places lie some 60 pixels apart, as those of the one before do further out. */
const FINEST_FROM_ZOOM = 5;
/** So many the service answers at once. */
export const MOST_AT_ONCE = 100;
/** Ice lies beyond. */
const [MIN_LAT, MAX_LAT] = [-70, 80];

/** No distance is greater. */
const EARTH_ROUND_NM = 21_600;

/** "45,-10" */
export const nodeKey = ({ lat, lng }: LatLng) => `${lat},${lng}`;

/** Steps from a node to the water that its value is needed for: a bay's corners can lie on land. */
const AROUND = [0, -0.45, 0.45, -0.9, 0.9];

/** Whether there is water in any of the four squares that meet at a node. */
const isAtSea = (isLand: LandTest, { lat, lng }: LatLng, stepDeg: number) =>
  AROUND.some((north) =>
    AROUND.some((east) => !isLand(lat + north * stepDeg, foldLongitude(lng + east * stepDeg))),
  );

function nodesOf(view: Box, stepDeg: number, isLand: LandTest): LatLng[] {
  const row = (edge: number) => Math.min(MAX_LAT, Math.max(MIN_LAT, edge)) / stepDeg;
  const [south, north] = [Math.floor(row(view.south)), Math.ceil(row(view.north))];
  const west = Math.floor(view.west / stepDeg);
  const columns = Math.min(360 / stepDeg, Math.ceil(view.east / stepDeg) - west + 1);
  const rows = Array.from({ length: north - south + 1 }, (_, i) => (south + i) * stepDeg);
  return rows
    .flatMap((lat) =>
      Array.from({ length: columns }, (_, i) => ({ lat, lng: foldLongitude((west + i) * stepDeg) })),
    )
    .filter((node) => Math.abs(node.lat) < 90 && isAtSea(isLand, node, stepDeg));
}

/** Whether the wider grid around a node has places on land: there it tells nothing of the sea's temperature. */
const isNearShore = (isLand: LandTest, { lat, lng }: LatLng, widerDeg: number) =>
  [Math.floor, Math.ceil].some((up) =>
    [Math.floor, Math.ceil].some((aside) =>
      isLand(up(lat / widerDeg) * widerDeg, foldLongitude(aside(lng / widerDeg) * widerDeg)),
    ),
  );

/**
 * The places of the sea in a view for which a forecast is asked, round after round: first a grid that the service answers
 * at once, then finer ones. Those along the coasts come first, then those in the middle of the view.
 */
export function nodesIn(view: Box & { zoom: number }, isLand: LandTest): LatLng[][] {
  const steps = STEPS_DEG.slice(0, view.zoom < FINEST_FROM_ZOOM ? -1 : undefined);
  const rounds = steps.map((stepDeg) => nodesOf(view, stepDeg, isLand));
  const first = Math.max(
    0,
    rounds.findLastIndex((nodes) => nodes.length <= MOST_AT_ONCE),
  );
  const [lat, lng] = [(view.south + view.north) / 2, (view.west + view.east) / 2];
  return rounds.slice(first).map((nodes, round) => {
    const widerDeg = 2 * (steps[first + round] ?? 0);
    const ranked = nodes.map((node) => {
      const offNm = haversineNm(lat, lng, node.lat, node.lng);
      return { node, rank: offNm + (isNearShore(isLand, node, widerDeg) ? 0 : EARTH_ROUND_NM) };
    });
    return ranked.sort((a, b) => a.rank - b.rank).map(({ node }) => node);
  });
}
