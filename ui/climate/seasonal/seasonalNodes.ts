import { type Box, foldLongitude, type LatLng } from '../../../common/sphere';

/** Whoever comes nearer sees a finer grid. */
const STEPS_DEG = [2.5, 5, 7.5, 10, 15, 20, 30];
/** So many the service answers at once. */
const MOST = 100;
/** Ice or land lies beyond. */
const MOST_LAT = 75;

/** "45,-10" */
export const nodeKey = ({ lat, lng }: LatLng) => `${lat},${lng}`;

type IsLand = (lat: number, lng: number) => boolean;

/** Steps from a node to the water that its value is needed for: a bay's corners can lie on land. */
const AROUND = [0, -0.45, 0.45, -0.9, 0.9];

/** Whether there is water in any of the four squares that meet at a node. */
const isAtSea = (isLand: IsLand, { lat, lng }: LatLng, stepDeg: number) =>
  AROUND.some((north) =>
    AROUND.some((east) => !isLand(lat + north * stepDeg, foldLongitude(lng + east * stepDeg))),
  );

/**
 * The places of the sea in an area for which a forecast is asked, on the finest grid that hasn't too many. The grids are
 * fixed to the Earth: what was asked for once serves again.
 */
export function nodesIn(view: Box, isLand: IsLand): { stepDeg: number; nodes: LatLng[] } {
  const all = (stepDeg: number) => {
    const first = (edge: number) => Math.floor(edge / stepDeg);
    const last = (edge: number) => Math.ceil(edge / stepDeg);
    const rows = { from: first(Math.max(view.south, -MOST_LAT)), to: last(Math.min(view.north, MOST_LAT)) };
    const columns = Math.min(360 / stepDeg, last(view.east) - first(view.west) + 1);
    return Array.from({ length: rows.to - rows.from + 1 }, (_, row) =>
      Array.from({ length: columns }, (_column, column) => ({
        lat: (rows.from + row) * stepDeg,
        lng: foldLongitude((first(view.west) + column) * stepDeg),
      })),
    )
      .flat()
      .filter(({ lat }) => Math.abs(lat) <= MOST_LAT);
  };
  for (const stepDeg of STEPS_DEG) {
    const places = all(stepDeg);
    if (places.length > 4 * MOST) continue; // the Earth has more water than that
    const nodes = places.filter((place) => isAtSea(isLand, place, stepDeg));
    if (nodes.length <= MOST || stepDeg === STEPS_DEG.at(-1)) return { stepDeg, nodes: nodes.slice(0, MOST) };
  }
  return { stepDeg: 30, nodes: [] };
}
