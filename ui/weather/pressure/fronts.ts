import { directionOf, normalizeAngle180, RAD } from '../../../common/angles';
import { haversineNm, type LatLng } from '../../../common/sphere';
import { nodesOf } from '../passage/lattice';
import type { WeatherGrid } from '../passage/weatherGrid';
import { seriesAt } from '../view/moment';
import { detectPressureCenters } from './pressureCenters';
import { pressureGridOf } from './pressureGrid';

export type FrontType = 'cold' | 'warm' | 'occluded';

/** A point of a front. */
export interface FrontMarker extends LatLng {
  type: FrontType;
}

/** Minimum angle by which both isobars and wind bend at a front. */
const MIN_BEND_DEG = 25;
/** Minimum change of the wind's direction between opposite neighbours of a node at a front. */
const MIN_TURN_DEG = 12;
/**
 * Before and behind a front isobars and wind are nearly straight: there they bend by less than this fraction of the bend at the
 * front. In an elongated low they bend more.
 */
const MAX_BEND_BESIDE_FRONT = 0.15;
/**
 * Minimum pressure gradient at a front, in hectopascals per degree. With a smaller one isobars and light winds turn without a
 * front.
 */
const MIN_SLOPE_HPA = 0.5;
/** Minimum difference of temperature across a cold or warm front. With a smaller one the front counts as occluded. */
const MIN_CONTRAST_C = 1.5;
/** Largest step of a grid, in degrees of latitude. Coarser grids show lows, but not fronts, which are narrow. */
const WIDEST_STEP_DEG = 3;
/** Minimum distance from a node to the next places along its isobar at which the directions are read. */
const MIN_REACH_DEG = 1;

const NM_PER_DEGREE = 60;

/** Number of parts that a step along an isobar is split into, since isobars are curved. */
const STEPS_ALONG = 4;

/** Reads the isobars of a grid at one time. Distances are in degrees of latitude. */
function isobarReader(weather: WeatherGrid, timeMs: number) {
  const { latStep, lngStep } = weather;

  /** Direction of the isobar at a place, with the lower pressure on its left; null if unknown or the gradient is slight. */
  function directionAt({ lat, lng }: LatLng): number | null {
    const read = (up: number, right: number) =>
      weather.getAmountAt('pressure', lat + up, lng + right, timeMs) ?? Number.NaN;
    const north = (read(latStep, 0) - read(-latStep, 0)) / (2 * latStep);
    const east = (read(0, lngStep) - read(0, -lngStep)) / (2 * lngStep * Math.cos(lat * RAD));
    return Math.hypot(north, east) >= MIN_SLOPE_HPA ? directionOf(east, north) - 90 : null;
  }

  const moved = ({ lat, lng }: LatLng, direction: number, distance: number): LatLng => ({
    lat: lat + distance * Math.cos(direction * RAD),
    lng: lng + (distance * Math.sin(direction * RAD)) / Math.cos(lat * RAD),
  });

  /** Follows the isobar through a place, backward with a negative distance. */
  function follow(from: LatLng, distance: number): LatLng | null {
    const stepDeg = distance / STEPS_ALONG;
    let place = from;
    for (let step = 0; step < STEPS_ALONG; step++) {
      const direction = directionAt(place);
      if (direction === null) return null;
      const halfWay = directionAt(moved(place, direction, stepDeg / 2));
      if (halfWay === null) return null;
      place = moved(place, halfWay, stepDeg);
    }
    return place;
  }

  return { directionAt, follow };
}

/**
 * Rates how sharply a direction turns to the left between the second and the third of four places, in degrees. Null if it turns
 * little there, or between the other places as well. If the bend isn't in the middle, the direction also turns on one side of it:
 * this lowers the rating, so that of several nodes near a front the nearest is rated highest.
 */
function sharpBend([first, before, after, last]: readonly number[]): number | null {
  const bend = normalizeAngle180((before as number) - (after as number));
  const earlier = normalizeAngle180((first as number) - (before as number));
  const later = normalizeAngle180((after as number) - (last as number));
  const isSharp = bend >= MIN_BEND_DEG && earlier + later <= 2 * MAX_BEND_BESIDE_FRONT * bend;
  return isSharp ? bend - Math.abs(earlier - later) : null;
}

interface FrontCandidate extends FrontMarker {
  bend: number;
}

/** Looks for a front near a node, up to `reachDeg` along its isobar. */
function frontNear(
  weather: WeatherGrid,
  timeMs: number,
  node: LatLng,
  reachDeg: number,
): FrontCandidate | null {
  const { directionAt, follow } = isobarReader(weather, timeMs);
  const before = follow(node, -reachDeg);
  const after = follow(node, reachDeg);
  const first = before && follow(before, -reachDeg);
  const last = after && follow(after, reachDeg);
  if (!first || !before || !after || !last) return null;
  const places = [first, before, after, last];
  const isobar = places.map(directionAt);
  const winds = places.map(({ lat, lng }) => weather.getWindAt(lat, lng, timeMs)?.direction ?? null);
  const temperatures = places.map(({ lat, lng }) => weather.getAmountAt('temperature', lat, lng, timeMs));
  if ([...isobar, ...winds, ...temperatures].includes(null)) return null;
  const bend = sharpBend(isobar as number[]);
  if (bend === null || sharpBend(winds as number[]) === null) return null;

  // A front moves with the wind, so the air behind it is the air upwind. The wind blows along the isobar from the
  // second place to the third, in the southern hemisphere from the third to the second.
  const warming = (temperatures[1] as number) - (temperatures[2] as number);
  const warmingBehind = node.lat >= 0 ? warming : -warming;
  const hasContrast = Math.abs(warmingBehind) >= MIN_CONTRAST_C;
  const type = !hasContrast ? 'occluded' : warmingBehind < 0 ? 'cold' : 'warm';

  // The marker is moved along the isobar from the node to the bend. If the isobar turns only before or only after the node, the
  // bend is assumed in the middle of that half, `reachDeg / 2` away; if it turns equally in both, at the node.
  const direction = directionAt(node) ?? 0;
  const earlier = normalizeAngle180((isobar[1] as number) - direction);
  const later = normalizeAngle180(direction - (isobar[2] as number));
  const offset = (reachDeg / 2) * ((later - earlier) / (later + earlier));
  const { lat, lng } = follow(node, Math.max(-reachDeg, Math.min(reachDeg, offset))) ?? node;
  return { lat, lng, type, bend };
}

/** The nodes around which the wind turns enough for a front. This quick check saves the slow search at most nodes. */
function nodesWithTurningWind({ rows, columns, times, series }: WeatherGrid, timeMs: number): number[] {
  const hour = Math.max(
    0,
    times.findLastIndex((time) => time <= timeMs),
  );
  const firstNode = hour * rows * columns;
  const directions = series.windDirection as Float32Array;
  const turn = (a: number, b: number) =>
    Math.abs(normalizeAngle180((directions[a] as number) - (directions[b] as number)));
  const nodes: number[] = [];
  for (let row = 1; row < rows - 1; row++) {
    for (let column = 1; column < columns - 1; column++) {
      const node = row * columns + column;
      const i = firstNode + node;
      if (Math.max(turn(i - 1, i + 1), turn(i - columns, i + columns)) >= MIN_TURN_DEG) nodes.push(node);
    }
  }
  return nodes;
}

/**
 * Finds where fronts cross a grid at a time. A front is a trough: isobars bend there, and the wind turns with them. The
 * difference of temperature across it gives its type. Around a round low isobars and wind turn evenly, so no front is found.
 * Null if fronts can't be detected, because a field is missing or the grid is too coarse.
 */
export function detectFronts(weather: WeatherGrid, timeMs: number): FrontMarker[] | null {
  const { bounds, latStep, lngStep } = weather;
  const hasAllFields = (['pressure', 'windDirection', 'temperature'] as const).every((field) =>
    seriesAt(weather, field, timeMs)?.some((value) => !Number.isNaN(value)),
  );
  const stepDeg = Math.max(latStep, lngStep * Math.cos(((bounds.south + bounds.north) / 2) * RAD));
  if (!hasAllFields || stepDeg > WIDEST_STEP_DEG) return null;

  const reachDeg = Math.max(1.5 * stepDeg, MIN_REACH_DEG);
  const places = nodesOf(weather);
  const candidates = nodesWithTurningWind(weather, timeMs).flatMap(
    (node) => frontNear(weather, timeMs, places[node] as LatLng, reachDeg) ?? [],
  );
  if (candidates.length === 0) return [];

  // Several nodes find the same bend: the sharpest is kept. In the centre of a low everything turns, so there is no front.
  const field = pressureGridOf(weather, timeMs);
  const centres = field ? detectPressureCenters(field) : [];
  const fronts: FrontMarker[] = [];
  for (const { bend, ...front } of candidates.sort((a, b) => b.bend - a.bend)) {
    const isNear = (other: LatLng) =>
      haversineNm(front.lat, front.lng, other.lat, other.lng) < reachDeg * NM_PER_DEGREE;
    if (![...centres, ...fronts].some(isNear)) fronts.push(front);
  }
  return fronts;
}
