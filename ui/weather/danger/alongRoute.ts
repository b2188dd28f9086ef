import { haversineNm, type LatLng, longitudeDifference, placeOnLeg } from '../../../common/sphere';
import { contentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import { weather } from './texts';

export type RoutePoint = LatLng & { name?: string };

/** A place along the route at which its weather is judged. */
export interface SamplePoint extends LatLng {
  /** The waypoint, or the one before it. */
  index: number;
  name: string;
}

/** A leg that leads farther than this is looked at in its middle too. */
const SHORT_LEG_DEG = 3;
/** And then so often that no gale lies unseen between two places. */
const WIDEST_GAP_NM = 300;

/** Every waypoint, then the places between them on long legs. */
export function alertSamplePoints(waypoints: readonly RoutePoint[]): SamplePoint[] {
  const nameOf = (index: number) => waypoints[index]?.name || `WPT ${index + 1}`;
  const middle = textsIn(contentLanguage())(weather.middle);
  const between = waypoints.slice(1).flatMap((to, index) => {
    const from = waypoints[index] as RoutePoint;
    const parts = partsOf(from, to);
    return Array.from({ length: parts - 1 }, (_, i): SamplePoint => {
      const place = placeOnLeg(from, to, (i + 1) / parts);
      const nm = haversineNm(from.lat, from.lng, place.lat, place.lng);
      const miles = i + 1 === parts / 2 ? '' : ` ${Math.round(nm)} NM`;
      return { ...place, index, name: `${middle} ${nameOf(index)}→${nameOf(index + 1)}${miles}` };
    });
  });
  return [...waypoints.map(({ lat, lng }, index) => ({ lat, lng, index, name: nameOf(index) })), ...between];
}

/** Into how many equal parts a leg is cut: halved until no gap is too wide. */
function partsOf(from: LatLng, to: LatLng): number {
  const [up, along] = [to.lat - from.lat, longitudeDifference(from.lng, to.lng)];
  let parts = Math.max(Math.abs(up), Math.abs(along)) > SHORT_LEG_DEG ? 2 : 1;
  const gapsNm = () =>
    Array.from({ length: parts }, (_, i) => {
      const [a, b] = [placeOnLeg(from, to, i / parts), placeOnLeg(from, to, (i + 1) / parts)];
      return haversineNm(a.lat, a.lng, b.lat, b.lng);
    });
  while (Math.max(...gapsNm()) > WIDEST_GAP_NM) parts *= 2;
  return parts;
}

/** Shorter legs add nothing: a waypoint that stands there twice. */
const LEAST_LEG_NM = 0.1;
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
    if (legNm < LEAST_LEG_NM) return;
    let nextNm = stepNm - sinceLastNm;
    for (; nextNm <= legNm; nextNm += stepNm) samples.push(placeOnLeg(from, to, nextNm / legNm));
    sinceLastNm = legNm - (nextNm - stepNm);
  });
  const last = samples.at(-1) as LatLng;
  return haversineNm(last.lat, last.lng, end.lat, end.lng) > NEAR_END_NM ? [...samples, end] : samples;
}
