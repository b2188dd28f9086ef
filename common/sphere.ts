/** Distances, bearings and positions on one spherical Earth. Angles in degrees, latitude first. */

import { directionOf, normalizeAngle360, RAD } from './angles';

export interface LatLng {
  lat: number;
  lng: number;
}

export type LatLngPair = [lat: number, lng: number];

export const EARTH_RADIUS_NM = 3440.065;
export const EARTH_RADIUS_M = 6_371_000;
export const METRES_PER_NM = 1852;

/** The angle at the Earth's centre between two positions, in radians. */
function centralAngle(lat1: number, lng1: number, lat2: number, lng2: number): number {
  const sinLat = Math.sin(((lat2 - lat1) * RAD) / 2);
  const sinLng = Math.sin(((lng2 - lng1) * RAD) / 2);
  const a = sinLat * sinLat + Math.cos(lat1 * RAD) * Math.cos(lat2 * RAD) * sinLng * sinLng;
  return 2 * Math.asin(Math.min(1, Math.sqrt(a)));
}

export function haversineNm(lat1: number, lng1: number, lat2: number, lng2: number): number {
  return EARTH_RADIUS_NM * centralAngle(lat1, lng1, lat2, lng2);
}

export function haversineMeters(lat1: number, lng1: number, lat2: number, lng2: number): number {
  return EARTH_RADIUS_M * centralAngle(lat1, lng1, lat2, lng2);
}

/** Up to this length, a leg as drawn is as long as the great circle. */
const SHORT_LEG_NM = 100;

/**
 * The length of a leg as it is drawn and sailed: linear in latitude and longitude, as `placeOnLeg` has it. Across an ocean it is
 * longer than the great circle, which would lead to other latitudes.
 */
export function legLengthNm(from: LatLng, to: LatLng): number {
  const directNm = haversineNm(from.lat, from.lng, to.lat, to.lng);
  if (directNm <= SHORT_LEG_NM) return directNm;
  const [north, east] = [to.lat - from.lat, longitudeDifference(from.lng, to.lng)];
  // Simpson's rule, since a degree of longitude changes its length on the way. A file can have thousands of long legs.
  const steps = 2 * Math.ceil(1 + Math.abs(north) / 20);
  let sum = 0;
  for (let i = 0; i <= steps; i++) {
    const weight = i === 0 || i === steps ? 1 : i % 2 === 1 ? 4 : 2;
    sum += weight * Math.hypot(north, east * Math.cos((from.lat + (i / steps) * north) * RAD));
  }
  return (EARTH_RADIUS_NM * RAD * sum) / (3 * steps);
}

/** The true course at the start of a leg as it is drawn. On an ocean the great circle's differs by 20° and more. */
export function legCourseDeg(from: LatLng, to: LatLng): number {
  const { lat, lng } = placeOnLeg(from, to, 0.001);
  return initialBearingDeg(from.lat, from.lng, lat, lng);
}

/** The length of a line through all positions as it is drawn, in nautical miles. */
export function pathLengthNm(path: readonly LatLng[]): number {
  let length = 0;
  for (let i = 1; i < path.length; i++) length += legLengthNm(path[i - 1] as LatLng, path[i] as LatLng);
  return length;
}

/** Initial great-circle course from the first position to the second, in [0, 360). */
export function initialBearingDeg(lat1: number, lng1: number, lat2: number, lng2: number): number {
  const dLng = (lng2 - lng1) * RAD;
  const cosLat2 = Math.cos(lat2 * RAD);
  const east = Math.sin(dLng) * cosLat2;
  const north = Math.cos(lat1 * RAD) * Math.sin(lat2 * RAD) - Math.sin(lat1 * RAD) * cosLat2 * Math.cos(dLng);
  return directionOf(east, north);
}

/** The great circle in n equal parts: n + 1 positions, both ends included. */
export function greatCirclePoints(
  lat1: number,
  lng1: number,
  lat2: number,
  lng2: number,
  n: number,
): LatLngPair[] {
  const angle = centralAngle(lat1, lng1, lat2, lng2);
  if (angle === 0) return Array.from({ length: n + 1 }, () => [lat1, lng1]);
  const [cosLat1, cosLat2] = [Math.cos(lat1 * RAD), Math.cos(lat2 * RAD)];
  return Array.from({ length: n + 1 }, (_, i) => {
    const a = Math.sin((1 - i / n) * angle) / Math.sin(angle);
    const b = Math.sin((i / n) * angle) / Math.sin(angle);
    const x = a * cosLat1 * Math.cos(lng1 * RAD) + b * cosLat2 * Math.cos(lng2 * RAD);
    const y = a * cosLat1 * Math.sin(lng1 * RAD) + b * cosLat2 * Math.sin(lng2 * RAD);
    const z = a * Math.sin(lat1 * RAD) + b * Math.sin(lat2 * RAD);
    return [Math.atan2(z, Math.hypot(x, y)) / RAD, Math.atan2(y, x) / RAD];
  });
}

/** Midpoint of a great circle. Its longitude isn't folded: from 179° E it can be above 180. */
export function greatCircleMidpoint(lat1: number, lng1: number, lat2: number, lng2: number): LatLngPair {
  const dLng = (lng2 - lng1) * RAD;
  const x = Math.cos(lat2 * RAD) * Math.cos(dLng);
  const y = Math.cos(lat2 * RAD) * Math.sin(dLng);
  const z = Math.sin(lat1 * RAD) + Math.sin(lat2 * RAD);
  return [
    Math.atan2(z, Math.hypot(Math.cos(lat1 * RAD) + x, y)) / RAD,
    lng1 + Math.atan2(y, Math.cos(lat1 * RAD) + x) / RAD,
  ];
}

function pointAtAngle(lat: number, lng: number, bearingDeg: number, angle: number): LatLngPair {
  const sinLat =
    Math.sin(lat * RAD) * Math.cos(angle) +
    Math.cos(lat * RAD) * Math.sin(angle) * Math.cos(bearingDeg * RAD);
  const y = Math.sin(bearingDeg * RAD) * Math.sin(angle) * Math.cos(lat * RAD);
  const x = Math.cos(angle) - Math.sin(lat * RAD) * sinLat;
  return [Math.asin(sinLat) / RAD, foldLongitude(lng + Math.atan2(y, x) / RAD)];
}

/** Position after sailing a distance along the great circle that starts on a bearing. */
export function destinationPointNm(
  lat: number,
  lng: number,
  bearingDeg: number,
  distanceNm: number,
): LatLngPair {
  return pointAtAngle(lat, lng, bearingDeg, distanceNm / EARTH_RADIUS_NM);
}

/** Like `destinationPointNm`, with the distance in metres. */
export function destinationPoint(lat: number, lng: number, bearingDeg: number, distanceM: number): LatLng {
  const [toLat, toLng] = pointAtAngle(lat, lng, bearingDeg, distanceM / EARTH_RADIUS_M);
  return { lat: toLat, lng: toLng };
}

/** Normalises a longitude to [-180, 180). */
export function foldLongitude(lng: number): number {
  if (lng >= -180 && lng < 180) return lng;
  return normalizeAngle360(lng + 180) - 180;
}

/** The copy of a longitude that lies within 180 degrees of another one: 179 W near 179 E is 181. */
export function unwrapLongitude(lng: number, near: number): number {
  return lng + 360 * Math.round((near - lng) / 360);
}

/** The positions as one continuous line, without a jump where it crosses 180 degrees. */
export function unwrapPath<T extends LatLng>(path: readonly T[]): T[] {
  let near = path[0]?.lng ?? 0;
  return path.map((point) => {
    near = unwrapLongitude(point.lng, near);
    return { ...point, lng: near };
  });
}

/** Interpolates linearly in latitude and longitude, the short way round. `part` goes from 0 to 1. */
export function placeOnLeg(from: LatLng, to: LatLng, part: number): LatLng {
  return {
    lat: from.lat + part * (to.lat - from.lat),
    lng: foldLongitude(from.lng + part * longitudeDifference(from.lng, to.lng)),
  };
}

/** The position halfway along a path, by distance. */
export function middleOf(path: readonly [LatLng, ...LatLng[]]): LatLng {
  const [start, end] = path;
  if (end && path.length === 2) return placeOnLeg(start, end, 0.5); // spares measuring it, for routes with thousands of legs
  let remainingNm = pathLengthNm(path) / 2;
  let from = start;
  for (const to of path.slice(1)) {
    const nm = legLengthNm(from, to);
    if (nm > 0 && remainingNm <= nm) return placeOnLeg(from, to, remainingNm / nm);
    remainingNm -= nm;
    from = to;
  }
  return from;
}

/**
 * Cross-track distance from a leg that is linear in latitude and longitude: positive to its left, negative to its right.
 * Beyond an end of the leg it is the distance to that end.
 */
export function offLegNm(position: LatLng, from: LatLng, to: LatLng): number {
  // Plane coordinates around the position, with longitudes scaled to its latitude.
  const shrink = Math.cos(position.lat * RAD);
  const [x, y] = [longitudeDifference(position.lng, from.lng) * shrink, from.lat - position.lat];
  const [dx, dy] = [longitudeDifference(from.lng, to.lng) * shrink, to.lat - from.lat];
  const length = dx * dx + dy * dy;
  const part = length === 0 ? 0 : Math.min(1, Math.max(0, -(x * dx + y * dy) / length));
  const nearest = placeOnLeg(from, to, part);
  const distance = haversineNm(position.lat, position.lng, nearest.lat, nearest.lng);
  return x * dy - y * dx >= 0 ? distance : -distance;
}

/** Spacing of a drawn line's points in latitude: closer than this, Mercator's distortion can't be seen. */
const CHART_STEP_DEG = 0.5;

/**
 * Adds intermediate points to a path, so that it is drawn correctly: legs that are linear in latitude and longitude are curves on a
 * Mercator chart. Longitudes continue beyond 180.
 */
export function chartLine(path: readonly LatLng[]): LatLng[] {
  const line = path.flatMap((to, i) => {
    const from = path[i - 1];
    if (!from) return [to];
    const parts = Math.max(1, Math.ceil(Math.abs(to.lat - from.lat) / CHART_STEP_DEG));
    return Array.from({ length: parts }, (_, part) => placeOnLeg(from, to, (part + 1) / parts));
  });
  return unwrapPath(line.map(({ lat, lng }) => ({ lat, lng })));
}

/** Degrees between two positions' longitudes the short way, east positive. */
export function longitudeDifference(from: number, to: number): number {
  return unwrapLongitude(to, from) - from;
}

/** An area in degrees. Where it crosses 180 degrees, `east` is above 180. */
export interface Box {
  south: number;
  west: number;
  north: number;
  east: number;
}

/** The smallest box around a line, also one across 180 degrees; null without positions. */
export function boxAround(path: readonly LatLng[], marginDeg = 0): Box | null {
  const [first] = path;
  if (!first) return null;
  // Not `Math.min(...)`: a coast has more positions than a function can take as arguments.
  let [south, west, north, east] = [first.lat, first.lng, first.lat, first.lng];
  let near = first.lng;
  for (const { lat, lng } of path) {
    near = unwrapLongitude(lng, near);
    if (lat < south) south = lat;
    if (lat > north) north = lat;
    if (near < west) west = near;
    if (near > east) east = near;
  }
  west -= marginDeg;
  const shift = foldLongitude(west) - west;
  return {
    south: Math.max(-90, south - marginDeg),
    west: west + shift,
    north: Math.min(90, north + marginDeg),
    east: east + marginDeg + shift,
  };
}

export function boxContains(box: Box, lat: number, lng: number): boolean {
  const east = unwrapLongitude(lng, (box.west + box.east) / 2);
  return lat >= box.south && lat <= box.north && east >= box.west && east <= box.east;
}

/** Whether the second box lies within the first. Their longitudes may differ by whole turns. */
export const boxCovers = (box: Box, { south, west, north, east }: Box) =>
  east - west <= box.east - box.west && boxContains(box, south, west) && boxContains(box, north, east);

/**
 * Returns the multiples of 360 to add to an object's longitudes so that it appears in a view. A view across 180 degrees needs
 * a shift, and one wider than the Earth shows the object several times.
 */
export function shiftsIntoView(view: Pick<Box, 'west' | 'east'>, west: number, east = west): number[] {
  const first = Math.ceil((view.west - east) / 360);
  const last = Math.floor((view.east - west) / 360);
  return Array.from({ length: Math.max(0, last - first + 1) }, (_, i) => 360 * (first + i));
}

/**
 * The sun's hour angle in degrees at which it reaches a zenith distance; null when it never does that day.
 * Latitude and declination in radians.
 */
export function sunriseHourAngle(latRad: number, declRad: number, zenithDeg: number): number | null {
  const cosine =
    (Math.cos(zenithDeg * RAD) - Math.sin(latRad) * Math.sin(declRad)) /
    (Math.cos(latRad) * Math.cos(declRad));
  return Math.abs(cosine) > 1 ? null : Math.acos(cosine) / RAD;
}
