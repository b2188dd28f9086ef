import { haversineNm, type LatLng, placeOnLeg } from '../../../common/sphere';

export type RoutePoint = LatLng & { name?: string };

const AT_WAYPOINT_NM = 2;

/** The waypoint's name, or those of the leg's two ends: "Ushant → A Coruña". */
export function placeOnRoute(at: LatLng, legIndex: number, waypoints: readonly RoutePoint[]): string {
  const nameOf = (index: number) => waypoints[index]?.name || `WPT ${index + 1}`;
  const waypoint = [legIndex, legIndex + 1].find((index) => {
    const { lat, lng } = waypoints[index] ?? { lat: Number.NaN, lng: Number.NaN };
    return haversineNm(lat, lng, at.lat, at.lng) < AT_WAYPOINT_NM;
  });
  return waypoint === undefined ? `${nameOf(legIndex)} → ${nameOf(legIndex + 1)}` : nameOf(waypoint);
}

/** Shorter legs add nothing: a waypoint that stands there twice. */
const MIN_LEG_NM = 0.1;
/** The route's end has a place of its own unless the last one is nearer. */
const NEAR_END_NM = 5;

/** Places at even distances along the route, from its start to its end. */
export function resampleRouteEveryNm(path: readonly LatLng[], stepNm: number): LatLng[] {
  const [start] = path;
  const end = path.at(-1);
  if (!start || !end || path.length < 2) return [];
  const samples = [start];
  let sinceLastNm = 0;
  path.slice(1).forEach((to, i) => {
    const from = path[i] as LatLng;
    const legNm = haversineNm(from.lat, from.lng, to.lat, to.lng);
    if (legNm < MIN_LEG_NM) return;
    let nextNm = stepNm - sinceLastNm;
    for (; nextNm <= legNm; nextNm += stepNm) samples.push(placeOnLeg(from, to, nextNm / legNm));
    sinceLastNm = legNm - (nextNm - stepNm);
  });
  const last = samples.at(-1) as LatLng;
  return haversineNm(last.lat, last.lng, end.lat, end.lng) > NEAR_END_NM ? [...samples, end] : samples;
}
