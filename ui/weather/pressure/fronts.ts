import { directionOf, RAD } from '../../../common/angles';
import { haversineNm, type LatLng } from '../../../common/sphere';
import type { WeatherGrid } from '../passage/weatherGrid';
import { seriesAt } from '../view/moment';
import { detectPressureCenters } from './pressureCenters';
import { pressureGridOf } from './pressureGrid';

export type FrontType = 'cold' | 'warm' | 'occluded';

export interface FrontMarker extends LatLng {
  type: FrontType;
}

/** Least angle by which isobars, and the wind with them, bend at a front. */
const LEAST_BEND_DEG = 25;
/** From one neighbour of a node at a front to the other one the wind turns at least by this. */
const LEAST_TURN_DEG = 12;
/** Before and after it they run nearly straight: they bend by less than this part. Around a long low they bend more. */
const MOST_BEND_BESIDE = 0.15;
/** Where the pressure changes less, in hectopascals a degree, isobars and a light wind turn without a front. */
const LEAST_SLOPE_HPA = 0.5;
/** Below this difference nobody tells which air follows. */
const LEAST_CONTRAST_C = 1.5;
/** Fronts are narrow: a wider grid shows the lows, but not them. In degrees of latitude. */
const WIDEST_STEP_DEG = 3;
const LEAST_REACH_DEG = 1;

const NM_PER_DEGREE = 60;

/** From one direction to another, clockwise positive. */
const turnBetween = (from: number, to: number) => {
  const turn = to - from;
  return turn - 360 * Math.round(turn / 360);
};

/**
 * Where fronts cross the nodes of a grid at a time: along a trough, where isobars bend and the wind turns with them. What
 * the air is like that follows tells which front it is. Around a round low everything turns evenly, and there is none.
 * Null where nobody can tell.
 */
export function detectFronts(weather: WeatherGrid, at: number): FrontMarker[] | null {
  const { rows, columns, bounds, latStep, lngStep, series } = weather;
  const hasAll = (['pressure', 'windDirection', 'temperature'] as const).every((field) =>
    seriesAt(weather, field, { at, span: 'hour' })?.some((value) => !Number.isNaN(value)),
  );
  const shrink = Math.cos(((bounds.south + bounds.north) / 2) * RAD);
  const step = Math.max(latStep, lngStep * shrink);
  if (!hasAll || step > WIDEST_STEP_DEG) return null;
  const reach = Math.max(1.5 * step, LEAST_REACH_DEG);

  /** Where an isobar leads, with the lower pressure at its left; null where it is unknown or the slope is slight. */
  const isobarAt = ({ lat, lng }: LatLng): number | null => {
    const read = (up: number, right: number) =>
      weather.getAmountAt('pressure', lat + up, lng + right, at) ?? Number.NaN;
    const north = (read(latStep, 0) - read(-latStep, 0)) / (2 * latStep);
    const east = (read(0, lngStep) - read(0, -lngStep)) / (2 * lngStep * Math.cos(lat * RAD));
    return Math.hypot(north, east) >= LEAST_SLOPE_HPA ? directionOf(east, north) - 90 : null;
  };
  const moved = ({ lat, lng }: LatLng, towards: number, distance: number): LatLng => ({
    lat: lat + distance * Math.cos(towards * RAD),
    lng: lng + (distance * Math.sin(towards * RAD)) / Math.cos(lat * RAD),
  });
  /** So far along the isobar through a place, forward or back. */
  const along = (from: LatLng, distance: number): LatLng | null => {
    const steps = 4;
    let place = from;
    for (let step = 0; step < steps; step++) {
      const here = isobarAt(place);
      if (here === null) return null;
      const halfWay = isobarAt(moved(place, here, distance / steps / 2));
      if (halfWay === null) return null;
      place = moved(place, halfWay, distance / steps);
    }
    return place;
  };
  /** How sharply a direction turns to the left between the middle two of four places; null where it turns all along. */
  const bendOf = ([first, before, after, last]: readonly number[]) => {
    const bend = turnBetween(after as number, before as number);
    const earlier = turnBetween(before as number, first as number);
    const later = turnBetween(last as number, after as number);
    const isSharp = bend >= LEAST_BEND_DEG && earlier + later <= 2 * MOST_BEND_BESIDE * bend;
    return isSharp ? bend - Math.abs(earlier - later) : null;
  };

  const frontAt = (place: LatLng): (FrontMarker & { bend: number }) | null => {
    const before = along(place, -reach);
    const after = along(place, reach);
    const first = before && along(before, -reach);
    const last = after && along(after, reach);
    if (!first || !before || !after || !last) return null;
    const places = [first, before, after, last];
    const isobar = places.map(isobarAt);
    const winds = places.map(({ lat, lng }) => weather.getWindAt(lat, lng, at)?.direction ?? null);
    const temperatures = places.map(({ lat, lng }) => weather.getAmountAt('temperature', lat, lng, at));
    if ([...isobar, ...winds, ...temperatures].includes(null)) return null;
    const bend = bendOf(isobar as number[]);
    if (bend === null || bendOf(winds as number[]) === null) return null;
    // Winds blow along the isobars, the lower pressure at their left in the north and at their right in the south.
    const left = temperatures[1] as number;
    const right = temperatures[2] as number;
    const warmer = place.lat >= 0 ? left - right : right - left;
    const type = Math.abs(warmer) < LEAST_CONTRAST_C ? 'occluded' : warmer < 0 ? 'cold' : 'warm';
    // The node stands beside the front: that lies where the isobar bends.
    const here = isobarAt(place) ?? 0;
    const earlier = turnBetween(here, isobar[1] as number);
    const later = turnBetween(isobar[2] as number, here);
    const aside = (reach / 2) * ((later - earlier) / (later + earlier));
    const { lat, lng } = along(place, Math.max(-reach, Math.min(reach, aside))) ?? place;
    return { lat, lng, type, bend };
  };

  /** Most of a chart needs no closer look: the wind hardly differs between a node's neighbours. */
  const turnsAt = (node: number) => {
    const wind = series.windDirection as Float32Array;
    const turn = (a: number, b: number) => Math.abs(turnBetween(wind[a] as number, wind[b] as number));
    return Math.max(turn(node - 1, node + 1), turn(node - columns, node + columns)) >= LEAST_TURN_DEG;
  };

  const hour = Math.max(
    0,
    weather.times.findLastIndex((time) => time <= at),
  );
  const firstNode = hour * rows * columns;
  const found = [];
  for (let row = 1; row < rows - 1; row++) {
    for (let column = 1; column < columns - 1; column++) {
      if (!turnsAt(firstNode + row * columns + column)) continue;
      const front = frontAt({ lat: bounds.south + row * latStep, lng: bounds.west + column * lngStep });
      if (front) found.push(front);
    }
  }
  // Several nodes feel the same bend: the one in its middle speaks for those around. In the middle of a low all turns.
  const field = found.length > 0 ? pressureGridOf(weather, { at, span: 'hour' }) : null;
  const centres = field ? detectPressureCenters(field) : [];
  const fronts: FrontMarker[] = [];
  for (const { bend, ...front } of found.sort((a, b) => b.bend - a.bend)) {
    const isNear = (other: LatLng) =>
      haversineNm(front.lat, front.lng, other.lat, other.lng) < reach * NM_PER_DEGREE;
    if (![...centres, ...fronts].some(isNear)) fronts.push(front);
  }
  return fronts;
}
