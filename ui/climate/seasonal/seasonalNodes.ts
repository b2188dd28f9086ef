import type { LandTest } from '../../../common/land/landTest';
import { type Box, foldLongitude, haversineNm, type LatLng } from '../../../common/sphere';

/**
 * Spacings of the grids for whose nodes the seasonal forecast is requested. Each grid contains the nodes of the coarser ones, so
 * that no node is requested twice.
 */
const STEPS_DEG = [20, 10, 5, 2.5] as const;
export const WIDEST_STEP_DEG = STEPS_DEG[0];
export const FINEST_STEP_DEG = STEPS_DEG[3];
/** Minimum zoom for the finest grid. Below it the nodes would lie less than 57 pixels apart. */
const FINEST_FROM_ZOOM = 5;
/** Maximum number of nodes in a request, set by the weather service. */
export const MAX_PER_REQUEST = 100;
/** Latitudes between which the forecast is needed. Beyond them there is ice. */
const MIN_LAT = -70;
const MAX_LAT = 80;

/** Added to the rank of nodes in open water, so that they follow all nodes along the coasts. No distance is larger. */
const EARTH_CIRCUMFERENCE_NM = 21_600;

/** "45,-10", the key of a node in the cache. */
export const nodeKey = ({ lat, lng }: LatLng) => `${lat},${lng}`;

/** Offsets at which water is searched for around a node, in steps of the grid: all nodes around a bay can lie on land. */
const OFFSETS = [0, -0.45, 0.45, -0.9, 0.9];

/** Whether there is water in one of the four squares around a node, so that its value is needed. */
const isNearWater = (isLand: LandTest, { lat, lng }: LatLng, stepDeg: number) =>
  OFFSETS.some((north) =>
    OFFSETS.some((east) => !isLand(lat + north * stepDeg, foldLongitude(lng + east * stepDeg))),
  );

function nodesOf(view: Box, stepDeg: number, isLand: LandTest): LatLng[] {
  const row = (edge: number) => Math.min(MAX_LAT, Math.max(MIN_LAT, edge)) / stepDeg;
  const south = Math.floor(row(view.south));
  const north = Math.ceil(row(view.north));
  const west = Math.floor(view.west / stepDeg);
  const columns = Math.min(360 / stepDeg, Math.ceil(view.east / stepDeg) - west + 1);
  const rows = Array.from({ length: north - south + 1 }, (_, i) => (south + i) * stepDeg);
  return rows
    .flatMap((lat) =>
      Array.from({ length: columns }, (_, i) => ({ lat, lng: foldLongitude((west + i) * stepDeg) })),
    )
    .filter((node) => Math.abs(node.lat) < 90 && isNearWater(isLand, node, stepDeg));
}

/**
 * Whether one of the coarser grid's nodes around a place lies on land, and so lacks a water temperature. Then the contours
 * near the place depend on its own value.
 */
const isNearShore = (isLand: LandTest, { lat, lng }: LatLng, coarserDeg: number) =>
  [Math.floor, Math.ceil].some((roundLat) =>
    [Math.floor, Math.ceil].some((roundLng) =>
      isLand(roundLat(lat / coarserDeg) * coarserDeg, foldLongitude(roundLng(lng / coarserDeg) * coarserDeg)),
    ),
  );

/**
 * The nodes near water to request for a view, grid by grid: first the finest grid that fits into one request, then finer
 * ones. Within a grid, nodes along the coasts come before those in open water, each group from the centre of the view outwards.
 */
export function nodesIn(view: Box & { zoom: number }, isLand: LandTest): LatLng[][] {
  const steps = STEPS_DEG.slice(0, view.zoom < FINEST_FROM_ZOOM ? -1 : undefined);
  const grids = steps.map((stepDeg) => nodesOf(view, stepDeg, isLand));
  const first = Math.max(
    0,
    grids.findLastIndex((nodes) => nodes.length <= MAX_PER_REQUEST),
  );
  const lat = (view.south + view.north) / 2;
  const lng = (view.west + view.east) / 2;
  return grids.slice(first).map((nodes, i) => {
    const coarserDeg = 2 * (steps[first + i] ?? 0);
    const ranked = nodes.map((node) => {
      const distanceNm = haversineNm(lat, lng, node.lat, node.lng);
      return {
        node,
        rank: distanceNm + (isNearShore(isLand, node, coarserDeg) ? 0 : EARTH_CIRCUMFERENCE_NM),
      };
    });
    return ranked.sort((a, b) => a.rank - b.rank).map(({ node }) => node);
  });
}
