import { directionOf, RAD } from '../../../common/angles';
import { haversineNm, type LatLng, pathLengthNm, placeOnLeg, unwrapPath } from '../../../common/sphere';
import { DAY_MS } from '../../../common/utcTime';
import { formatShortDay } from '../../core/i18n/format';
import type { ContentLanguage } from '../../core/i18n/language';
import {
  type IsochroneFront,
  type IsochroneNode,
  type RoutedRoute,
  type RoutePoint,
  trackOf,
} from '../isochroneResult';

/** Colours of the route variants, in their order. */
export const VARIANT_COLOURS = ['#f97316', '#a855f7', '#14b8a6', '#eab308', '#ec4899', '#6366f1', '#84cc16'];

/** Below this score the weather is poor. */
export const FAIR_COMFORT = 40;

/** Colour of a leg by comfort, which is null if the waves are unknown. */
export function isoPointColor(motoring: boolean, comfort: number | null): string {
  if (motoring) return '#60a5fa';
  if (comfort === null) return '#e2e8f0';
  if (comfort >= 70) return '#34d399';
  return comfort >= FAIR_COMFORT ? '#facc15' : '#f87171';
}

/** A part of a route that is drawn in one colour. */
interface Stretch {
  line: LatLng[];
  color: string;
  motoring: boolean;
}

/** Divides the courses of a route where the track has another comfort, so that bad weather shows also in the middle of a long leg. */
export function stretchesOn(route: RoutedRoute): Stretch[] {
  const stretches: Stretch[] = [];
  for (const [i, to] of route.points.entries()) {
    const from = route.points[i - 1];
    if (!from) continue;
    const within = trackOf(route).filter(({ time }) => time > from.time && time < to.time);
    for (const [n, { motoring, comfortScore }] of [from, ...within].entries()) {
      const color = isoPointColor(motoring, comfortScore);
      const before = stretches.at(-1);
      const end = within[n] ? placeOnLeg(from, to, (within[n].time - from.time) / (to.time - from.time)) : to;
      if (before?.color === color) before.line.push(end);
      else stretches.push({ line: [before?.line.at(-1) ?? from, end], color, motoring });
    }
  }
  return stretches;
}

const WEEKDAYS = {
  en: ['Sun', 'Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat'],
  fr: ['Dim', 'Lun', 'Mar', 'Mer', 'Jeu', 'Ven', 'Sam'],
};

const twoDigits = (value: number) => String(value).padStart(2, '0');

/** "Fri 5", for the day in UTC. */
export function dayName(timeMs: number, language: ContentLanguage): string {
  const date = new Date(timeMs);
  return `${WEEKDAYS[language][date.getUTCDay()]} ${date.getUTCDate()}`;
}

/** "5 Jan 06:20 UTC" */
export const formatWaypointTime = (timeMs: number, language?: ContentLanguage) =>
  `${shortTime(timeMs, language)} UTC`;

/** "8 Jan 20:03". To be used below a heading that names UTC. */
export function shortTime(timeMs: number, language?: ContentLanguage): string {
  const date = new Date(timeMs);
  return `${formatShortDay(timeMs, language)} ${twoDigits(date.getUTCHours())}:${twoDigits(date.getUTCMinutes())}`;
}

/** Replaces each node of an isochrone by the weighted mean of itself and its two neighbours. */
function averaged(line: readonly IsochroneNode[]): IsochroneNode[] {
  return line.map((node, i) => {
    const [before, after] = [line[i - 1], line[i + 1]];
    if (!before || !after) return node;
    return {
      ...node,
      lat: (before.lat + 2 * node.lat + after.lat) / 4,
      lng: (before.lng + 2 * node.lng + after.lng) / 4,
    };
  });
}

/**
 * An isochrone is interrupted where two neighbouring nodes are this many times farther apart than the median, because land or
 * bad weather lies between them.
 */
const GAP_FACTOR = 3;

/** Smooths an isochrone, because the cells of the search leave small steps in it. */
const smoothed = (line: readonly IsochroneNode[]) => averaged(averaged(averaged(unwrapPath(line))));

/** Divides an isochrone into lines at its gaps. An isochrone without gaps is a closed line. */
export function frontLines({ nodes }: IsochroneFront): IsochroneNode[][] {
  if (nodes.length < 2) return [];
  const spacings = nodes.map((node, i) => {
    const next = nodes[(i + 1) % nodes.length] as IsochroneNode;
    return haversineNm(node.lat, node.lng, next.lat, next.lng);
  });
  const median = [...spacings].sort((a, b) => a - b)[Math.floor(spacings.length / 2)] as number;
  const breaks = spacings.flatMap((nm, i) => (nm > GAP_FACTOR * median ? [i + 1] : []));
  if (breaks.length === 0) return [smoothed([...nodes, nodes[0] as IsochroneNode])];
  const first = breaks[0] as number;
  const fromFirstBreak = [...nodes.slice(first), ...nodes.slice(0, first)];
  const ends = [...breaks.slice(1).map((index) => index - first), nodes.length];
  return ends
    .map((end, i) => fromFirstBreak.slice(i === 0 ? 0 : ends[i - 1], end))
    .filter((line) => line.length > 1)
    .map(smoothed);
}

/** The first isochrone after each midnight in UTC. */
export const dailyFronts = (fronts: readonly IsochroneFront[]) =>
  fronts.filter(({ time }, i) => {
    const before = fronts[i - 1];
    return before && Math.floor(time / DAY_MS) > Math.floor(before.time / DAY_MS);
  });

/** The boat at 00:00 UTC of a day, and the distance sailed since the departure. */
export interface DayOnRoute extends BoatOnRoute {
  sailedNm: number;
}

/** Where the boat is at 00:00 UTC of each day on the way. */
export function daysOnRoute(points: readonly RoutePoint[]): DayOnRoute[] {
  const [start = 0, end = 0] = [points[0]?.time, points.at(-1)?.time];
  const days: DayOnRoute[] = [];
  for (let time = Math.ceil(start / DAY_MS) * DAY_MS; time < end; time += DAY_MS) {
    const boat = time > start && boatOnRoute(points, time);
    if (boat) days.push({ ...boat, sailedNm: pathLengthNm([...points.slice(0, boat.index + 1), boat]) });
  }
  return days;
}

const mix = (a: number, b: number, part: number) => a + (b - a) * part;
const mixKnown = (a: number | null, b: number | null, part: number) =>
  a === null || b === null ? null : mix(a, b, part);

/** An arrow for the wind at a point of the route. */
export interface WindArrow extends LatLng {
  /** When the boat is there. */
  time: number;
  /** Direction from the route to the arrow, in degrees. */
  besideDeg: number;
  speed: number;
  direction: number;
  twa: number;
  /** Null if the waves are unknown. `waveHeight` is null then, too. */
  comfort: number | null;
  waveHeight: number | null;
  motoring: boolean;
}

/** Wind arrows at even distances along the route, at least `closestNm` apart, alternately on its right and left. */
export function windArrows(points: readonly RoutePoint[], closestNm: number): WindArrow[] {
  const path = unwrapPath(points);
  const lengths = path.slice(1).map((to, i) => {
    const from = path[i] as RoutePoint;
    return haversineNm(from.lat, from.lng, to.lat, to.lng);
  });
  const total = lengths.reduce((sum, nm) => sum + nm, 0);
  const spacing = Math.max(8, total / 18, closestNm);
  const arrows: WindArrow[] = [];
  let passedNm = 0;
  let nextArrowNm = spacing / 2;
  let count = 0;
  for (const [i, length] of lengths.entries()) {
    const [a, b] = [path[i] as RoutePoint, path[i + 1] as RoutePoint];
    for (; length > 0.001 && nextArrowNm <= passedNm + length; nextArrowNm += spacing, count++) {
      const part = (nextArrowNm - passedNm) / length;
      const speed = mixKnown(a.tws, b.tws, part);
      if (speed === null || speed < 1 || a.windDir === null || b.windDir === null) continue;
      const turn = ((b.windDir - a.windDir + 540) % 360) - 180;
      const course = directionOf(b.lng - a.lng, b.lat - a.lat);
      arrows.push({
        lat: mix(a.lat, b.lat, part),
        lng: mix(a.lng, b.lng, part),
        time: mix(a.time, b.time, part),
        besideDeg: course + (count % 2 === 0 ? 90 : -90),
        speed,
        direction: (a.windDir + turn * part + 360) % 360,
        twa: mix(a.twa, b.twa, part),
        comfort: mixKnown(a.comfortScore, b.comfortScore, part),
        waveHeight: mixKnown(a.waveHeight, b.waveHeight, part),
        motoring: part < 0.5 ? a.motoring : b.motoring,
      });
    }
    passedNm += length;
  }
  return arrows;
}

/** The boat on a route at some time. */
export interface BoatOnRoute extends LatLng {
  headingDeg: number;
  time: number;
  /** Index of the last point before the boat. */
  index: number;
  /** False before the departure and after the arrival. */
  isUnderWay: boolean;
}

/**
 * Interpolates the boat's position on a route. Before the departure and after the arrival she is at the first or last
 * point.
 */
export function boatOnRoute(points: readonly RoutePoint[], timeMs: number): BoatOnRoute | null {
  const path = unwrapPath(points);
  const [first, last] = [path[0], path.at(-1)];
  if (!first || !last || path.length < 2) return null;
  const time = Math.min(last.time, Math.max(first.time, timeMs));
  const index = Math.max(0, path.findIndex((point, i) => i > 0 && time <= point.time) - 1);
  const [a, b] = [path[index] as RoutePoint, path[index + 1] as RoutePoint];
  const part = b.time > a.time ? (time - a.time) / (b.time - a.time) : 0;
  const lat = mix(a.lat, b.lat, part);
  // During a wait the boat points towards the next place.
  const ahead = path.find((to, i) => i > index && (to.lat !== a.lat || to.lng !== a.lng)) ?? b;
  const east = (ahead.lng - a.lng) * Math.cos(lat * RAD);
  const headingDeg = directionOf(east, ahead.lat - a.lat);
  return { lat, lng: mix(a.lng, b.lng, part), headingDeg, time, index, isUnderWay: time === timeMs };
}
