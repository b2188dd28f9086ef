import { haversineNm, type LatLng, legLengthNm, placeOnLeg } from '../../../common/sphere';
import { fromTo } from './fromTo';

export type RoutePoint = LatLng & { name?: string };

/** The name of a route's waypoint; "WPT 3" until it has one. */
export const nameOfWaypoint = (waypoints: readonly { name?: string | undefined }[], index: number) =>
  waypoints[index]?.name || `WPT ${index + 1}`;

const AT_WAYPOINT_NM = 2;

/** Names a place on a leg: by a waypoint within two miles, else by the leg's two ends as in "Ushant → A Coruña". */
export function placeOnRoute(place: LatLng, legIndex: number, waypoints: readonly RoutePoint[]): string {
  const nearIndex = [legIndex, legIndex + 1].find((index) => {
    const waypoint = waypoints[index];
    return waypoint && haversineNm(waypoint.lat, waypoint.lng, place.lat, place.lng) < AT_WAYPOINT_NM;
  });
  return nearIndex === undefined
    ? fromTo(nameOfWaypoint(waypoints, legIndex), nameOfWaypoint(waypoints, legIndex + 1))
    : nameOfWaypoint(waypoints, nearIndex);
}

/**
 * Whether a route passes these earlier places of it the other way round: more of the steps between them lead back than on. A route can
 * call at one place twice.
 */
export function isReversed(waypoints: readonly LatLng[], earlier: readonly LatLng[]): boolean {
  const placeOf = ({ lat, lng }: LatLng) =>
    earlier.findIndex((place) => haversineNm(lat, lng, place.lat, place.lng) < 0.1);
  const passed = waypoints.map(placeOf).filter((place) => place >= 0);
  const steps = new Set(passed.slice(1).map((to, i) => `${passed[i]} ${to}`));
  const before = earlier.map(placeOf).filter((place) => passed.includes(place));
  const isStep = (from: number | undefined, to: number | undefined) => Number(steps.has(`${from} ${to}`));
  return before.reduce((sum, to, i) => sum + isStep(before[i - 1], to) - isStep(to, before[i - 1]), 0) < 0;
}

/** Shorter legs are skipped: they come from duplicate waypoints. */
const MIN_LEG_NM = 0.1;
/** The path's end is added as a sample only if it is farther than this from the last one. */
const NEAR_END_NM = 5;

/** Places at even distances along a path, from its start to its end. */
export function resampleRouteEveryNm(path: readonly LatLng[], stepNm: number): LatLng[] {
  const [start] = path;
  const end = path.at(-1);
  if (!start || !end || path.length < 2) return [];
  const samples = [start];
  let sinceLastNm = 0;
  path.slice(1).forEach((to, i) => {
    const from = path[i] as LatLng;
    const legNm = legLengthNm(from, to);
    if (legNm < MIN_LEG_NM) return;
    let nextNm = stepNm - sinceLastNm;
    for (; nextNm <= legNm; nextNm += stepNm) samples.push(placeOnLeg(from, to, nextNm / legNm));
    sinceLastNm = legNm - (nextNm - stepNm);
  });
  const last = samples.at(-1) as LatLng;
  return haversineNm(last.lat, last.lng, end.lat, end.lng) > NEAR_END_NM ? [...samples, end] : samples;
}
