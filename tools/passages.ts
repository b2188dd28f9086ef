/**
 * Builds data/passages.json from the harbours, sea marks, passages and voyages in data/passages.txt. The waypoints between the
 * stops come from the program's own routing round land. Fails if a leg still crosses land.
 *
 *   node tools/run.mjs tools/passages.ts
 */

import { readFileSync, writeFileSync } from 'node:fs';
import { clearanceNm } from '../common/land/clearance';
import { closedStretches } from '../common/land/closedStretches';
import { landMask } from '../common/land/landTest';
import { readLand } from '../common/land/readLand';
import { waysRoundLand } from '../common/land/waysRoundLand';
import {
  greatCirclePoints,
  haversineNm,
  type LatLng,
  longitudeDifference,
  pathLengthNm,
  placeOnLeg,
} from '../common/sphere';
import { type AreaName, isArea } from '../ui/catalogue/areas';
import type {
  CruisingRoute,
  DavivuPlan,
  OceanId,
  PassagesFile,
  PassageTag,
  PlanType,
  RouteWaypoint,
} from '../ui/catalogue/passages';
import { removeWaypointSpikes } from '../ui/catalogue/removeWaypointSpikes';
import type { Season } from '../ui/core/i18n/seasons';
import { ROUTE_REGIONS, type RouteRegionId } from '../ui/geo/climate/routeRegions';

const SOURCE = 'data/passages.txt';
const RESULT = 'data/passages.json';

/** Ids of passages with drift ice and icebergs. */
const ICE = new Set(['AN32', 'AN151', 'AN152', 'AN154', 'AN155', 'AN156', 'AN161', 'AN162']);

/** Within this distance of a passage's ends, unnamed waypoints are dropped where the leg without them is clear of land. */
const HARBOUR_NM = 30;
/** Maximum leg length: the climate of a passage is read at its waypoints. */
const LONGEST_LEG_NM = 500;
/** Minimum distance from land at which a long leg may follow the great circle. */
const CLEAR_NM = 10;
/** Factor for shortening the longest leg when `removeWaypointSpikes` would take a distant waypoint for a typing error. */
const SHORTER = 0.8;

const sections = new Map(
  readFileSync(SOURCE, 'utf8')
    .replace(/^;.*\n/gm, '')
    .split(/^# /m)
    .map((section) => {
      const [title = '', ...lines] = section.trim().split('\n');
      return [title, lines] as const;
    }),
);
const linesOf = (title: string) => sections.get(title) ?? [];

const places = new Map<string, RouteWaypoint>();
for (const entry of [...linesOf('Harbours'), ...linesOf('Sea marks')].flatMap((line) => line.split('; '))) {
  const [, name = '', lat, lng] = /^(.+) (-?[\d.]+) (-?[\d.]+)$/.exec(entry) ?? [];
  if (!name || places.has(name)) throw new Error(`Duplicate or invalid place: ${entry}`);
  places.set(name, { lat: Number(lat), lng: Number(lng), name });
}

/** A stop is the name of a harbour or sea mark, or a position "48.2,-4.7". */
function stopOf(text: string): RouteWaypoint {
  const [lat = Number.NaN, lng = Number.NaN] = text.split(',').map(Number);
  const stop = places.get(text) ?? { lat, lng, name: '' };
  if (Number.isNaN(stop.lng)) throw new Error(`No such place: ${text}`);
  return stop;
}

/** Ways out of each harbour, as points from the harbour towards the sea. */
const approaches = new Map(
  linesOf('Approaches').map((line) => {
    const [name = '', ways = ''] = line.split('; ');
    if (!places.has(name)) throw new Error(`No such harbour: ${name}`);
    return [name, ways.split(' | ').map((way) => (way === '-' ? [] : way.split(' ').map(stopOf)))] as const;
  }),
);

const isClear = (from: LatLng, to: LatLng) => closedStretches(from, to).length === 0;
const milesBetween = (from: LatLng, to: LatLng) => haversineNm(from.lat, from.lng, to.lat, to.lng);
const rounded = (degrees: number) => Math.round(degrees * 10_000) / 10_000;

/** Connects stops by ways round land. */
function roundLand(stops: readonly RouteWaypoint[]): RouteWaypoint[] {
  const way = stops.slice(0, 1);
  for (const [i, to] of stops.slice(1).entries()) {
    const from = stops[i] as RouteWaypoint;
    const [best] = waysRoundLand(from, to, { isDrawn: true });
    if (!best) throw new Error(`No way from ${from.name} to ${to.name}`);
    way.push(...best.points.slice(1, -1).map(({ lat, lng }) => ({ lat, lng, name: '' })), to);
  }
  return way.filter((point, i) => i === 0 || milesBetween(way[i - 1] as LatLng, point) > 0);
}

/** Drops unnamed waypoints near both ends where the direct leg is clear of land. */
function withoutHarbourTurns(way: readonly RouteWaypoint[]): RouteWaypoint[] {
  const shortened = [...way];
  const ends = [shortened[0], shortened.at(-1)] as [LatLng, LatLng];
  for (let i = 1; i < shortened.length - 1; ) {
    const point = shortened[i] as RouteWaypoint;
    const isNearEnd = ends.some((end) => milesBetween(end, point) <= HARBOUR_NM);
    if (!point.name && isNearEnd && isClear(shortened[i - 1] as LatLng, shortened[i + 1] as LatLng))
      shortened.splice(i, 1);
    else i++;
  }
  return shortened;
}

/** Divides legs that are longer than `longestNm`: along the great circle, or linearly where that comes close to land. */
function withShortLegs(way: readonly RouteWaypoint[], longestNm: number): RouteWaypoint[] {
  return way.flatMap((to, i) => {
    const from = way[i - 1];
    const pieces = from ? Math.ceil(milesBetween(from, to) / longestNm) : 1;
    if (!from || pieces < 2) return to;
    const circle = greatCirclePoints(from.lat, from.lng, to.lat, to.lng, pieces).map(([lat, lng]) => ({
      lat,
      lng,
    }));
    const isCircleClear = circle.slice(1).every((end, piece) => {
      const start = circle[piece] as LatLng;
      return clearanceNm(landMask(), start.lat, start.lng, end.lat, end.lng, CLEAR_NM) >= CLEAR_NM;
    });
    const between = isCircleClear
      ? circle.slice(1, -1)
      : Array.from({ length: pieces - 1 }, (_, piece) => placeOnLeg(from, to, (piece + 1) / pieces));
    return [...between.map((point) => ({ ...point, name: '' })), to];
  });
}

/** The way out of a harbour that gives the shortest way to the next stop. Empty for a harbour on the open coast. */
function approachTo(harbour: RouteWaypoint, next: RouteWaypoint): readonly RouteWaypoint[] {
  const ways = approaches.get(harbour.name) ?? [];
  const lengths = ways.map((way) =>
    pathLengthNm([harbour, ...way, ...roundLand([way.at(-1) ?? harbour, next]).slice(1)]),
  );
  return ways[lengths.indexOf(Math.min(...lengths))] ?? [];
}

function fromHarbourToHarbour(stops: readonly RouteWaypoint[]): RouteWaypoint[] {
  const [start, end] = [stops[0], stops.at(-1)] as [RouteWaypoint, RouteWaypoint];
  const out = approachTo(start, stops[1] ?? end);
  const into = approachTo(end, stops.at(-2) ?? start).toReversed();
  const atSea = roundLand([out.at(-1) ?? start, ...stops.slice(1, -1), into[0] ?? end]);
  return [start, ...out, ...withoutHarbourTurns(atSea), ...into, end].filter(
    (point, i, way) => point !== way[i - 1],
  );
}

/** All waypoints of a passage, checked against land. */
function wayThrough(id: string, stops: readonly RouteWaypoint[]): RouteWaypoint[] {
  const fullWay = fromHarbourToHarbour(stops);
  for (let longestNm = LONGEST_LEG_NM; longestNm > 1; longestNm *= SHORTER) {
    const way = withShortLegs(fullWay, longestNm).map(({ lat, lng, name }) => ({
      lat: rounded(lat),
      lng: rounded(lng),
      name,
    }));
    if (removeWaypointSpikes(way).length < way.length) continue;
    for (const [i, to] of way.slice(1).entries())
      if (!isClear(way[i] as LatLng, to)) throw new Error(`${id}: leg ${i + 1} crosses land`);
    return way;
  }
  throw new Error(`${id}: a waypoint lies too far from the others`);
}

/** Parses months: "4-6,9". */
const seasonOf = (text: string): Season =>
  text.split(',').map((part) => {
    const [first = Number.NaN, last = first] = part.split('-').map(Number);
    if (!(first >= 1 && last <= 12)) throw new Error(`No months: ${text}`);
    return [first, last];
  });

/** Parses the months of tropical storms: "-" for none, "." for unknown. */
function stormSeasonOf(text: string): Season | null {
  if (text === '.') return null;
  return text === '-' ? [] : seasonOf(text);
}

function areasOf(name: string): [AreaName, AreaName] {
  const [from = '', to = ''] = name.split(' to ');
  if (!isArea(from) || !isArea(to)) throw new Error(`No such areas: ${name}`);
  return [from, to];
}

/** Tags a passage that leads more to the east or west than to the north or south. */
function directionOf([from, to]: readonly LatLng[]): PassageTag[] {
  if (!from || !to) return [];
  const east = longitudeDifference(from.lng, to.lng) * Math.cos((((from.lat + to.lat) / 2) * Math.PI) / 180);
  if (Math.abs(east) <= Math.abs(to.lat - from.lat)) return [];
  return [east > 0 ? 'eastbound' : 'westbound'];
}

function passageOf(line: string): PassagesFile['passages'][number] {
  const [id = '', name = '', months = '', storms = '', ways = ''] = line.split('; ');
  const region = Object.entries(ROUTE_REGIONS).find(([, { prefixes }]) =>
    (prefixes as readonly string[]).includes(id.slice(0, 2)),
  );
  if (!region) throw new Error(`${id} has no ocean`);
  const tropicalStorms = stormSeasonOf(storms);
  const variants = ways.split(' | ').flatMap((way, i) => {
    if (!way || way === '-') return [];
    const variantId = id + String.fromCharCode(65 + i);
    const waypoints = wayThrough(variantId, way.split(' > ').map(stopOf));
    const points = waypoints.map(({ lat, lng, name: place }): [number, number, string?] =>
      place ? [lat, lng, place] : [lat, lng],
    );
    return { id: variantId, distanceNm: Math.round(pathLengthNm(waypoints)), waypoints: points };
  });
  const ends = [variants[0]?.waypoints[0], variants[0]?.waypoints.at(-1)].flatMap((end) =>
    end ? [{ lat: end[0], lng: end[1] }] : [],
  );
  const tags: PassageTag[] = [
    ...directionOf(ends),
    ...(ICE.has(id) ? ['ice-risk' as const] : []),
    ...(tropicalStorms?.length ? ['tropical-storms' as const] : []),
  ];
  return {
    id,
    areas: variants.length > 0 ? areasOf(name) : null,
    region: region[0] as RouteRegionId,
    bestTime: seasonOf(months),
    tropicalStorms,
    tags: tags.sort(),
    variants,
  };
}

/** Parses a voyage, which the code calls a "davivu": a list of passages. In brackets are legs that the catalogue lacks, with their months. */
function voyageOf(line: string, passages: ReadonlySet<string>): DavivuPlan {
  const [, id = '', type, ocean, list = ''] = /^(\S+); (\S+); (\S+); (.+)$/.exec(line) ?? [];
  const legs = [...list.matchAll(/\((.+?); (.+?)\)|\S+/g)].map(([leg, name, months]) => {
    if (name && months) return { areas: areasOf(name), months: seasonOf(months) };
    if (!passages.has(leg)) throw new Error(`${id}: no passage ${leg}`);
    return leg;
  });
  return { id, type: type as PlanType, ocean: ocean as OceanId, legs };
}

readLand();
const inOrder = (a: { id: string }, b: { id: string }) => (a.id < b.id ? -1 : 1);
const passages = linesOf('Passages').map(passageOf).sort(inOrder);
const ids = new Set(passages.map(({ id }: Pick<CruisingRoute, 'id'>) => id));
const voyages = linesOf('Voyages')
  .map((line) => voyageOf(line, ids))
  .sort(inOrder);

const rows = (list: readonly object[]) => list.map((row) => JSON.stringify(row)).join(',\n');
writeFileSync(RESULT, `{"passages":[\n${rows(passages)}\n],\n"voyages":[\n${rows(voyages)}\n]}\n`);
const ways = passages.flatMap(({ variants }) => variants);
console.log(`${passages.length} passages, ${ways.length} ways, ${voyages.length} voyages`);
