import { checksumOf } from '../../../common/checksumOf';
import { wrapNmeaSentence } from '../../../common/nmea';
import { foldLongitude, type LatLng } from '../../../common/sphere';
import { type NamedPosition, type NameStyle, pointNames, positionKey } from '../gpx/pointNames';

export const NMEA_NAME_MAX_LENGTH = 13;
const ROUTE_ID_LENGTH = 10;
/**
 * Maximum length of a sentence's body, the part between "$" and the checksum. The whole sentence then stays below the 82
 * characters of NMEA 0183.
 */
const MAX_BODY_LENGTH = 72;

/** Removes the characters that plotters can't show: "Île d'Yeu" becomes "le_dYeu". */
export function sanitizeNmeaName(name: string): string {
  const plain = name
    .replace(/\s/g, ' ')
    .replace(/[^\w .-]/g, '')
    .trim();
  return plain.slice(0, NMEA_NAME_MAX_LENGTH).replace(/ +/g, '_');
}

/** Rounding steps in a minute of arc: minutes are written with four decimals. */
const MINUTE_PARTS = 10_000;

/**
 * Formats 43.5 degrees as "4330.0000". Rounds before it splits off the degrees, so that the minutes never become 60.
 */
function degreesAndMinutes(value: number, digits: number): string {
  const parts = Math.round(Math.abs(value) * 60 * MINUTE_PARTS);
  const degrees = Math.floor(parts / (60 * MINUTE_PARTS));
  const minutes = (parts / MINUTE_PARTS) % 60;
  return String(degrees).padStart(digits, '0') + minutes.toFixed(4).padStart(7, '0');
}

export const formatNmeaLatitude = (lat: number) => degreesAndMinutes(lat, 2);
export const formatNmeaLongitude = (lng: number) => degreesAndMinutes(lng, 3);

export function uniqueWaypointsByPosition<T extends LatLng>(waypoints: readonly T[]): T[] {
  const keys = waypoints.map(positionKey);
  return waypoints.filter((_, i) => keys.indexOf(keys[i] as string) === i);
}

const NAMES: NameStyle = {
  written: sanitizeNmeaName,
  numbered: (number) => `WPT${number}`,
  counted: (name, count) => name.slice(0, NMEA_NAME_MAX_LENGTH - String(count).length) + count,
};

/** A name with a code of what it stands for: "Le_Conqu-07f2". */
const withCode = (name: string, of: string, maxLength: number) =>
  `${name.slice(0, maxLength - 5)}-${checksumOf(of).slice(-4)}`;

/**
 * Gives the points names that stand for their places. Plotters keep points by name, so another route's "WPT4" or "Le Conquet" would move
 * that of the last one, and its line over land. A name without a code is that of one place only in all the sailor's routes.
 */
export function withNamesOfPlaces(
  points: readonly NamedPosition[],
  savedPoints: readonly NamedPosition[],
): NamedPosition[] {
  const writtenName = ({ name = '' }: NamedPosition) => sanitizeNmeaName(name);
  const placesOfNames = new Map<string, Set<string>>();
  for (const point of savedPoints) {
    const name = writtenName(point).toUpperCase();
    placesOfNames.set(name, (placesOfNames.get(name) ?? new Set()).add(positionKey(point)));
  }
  return points.map((point, i) => {
    const [name, place] = [writtenName(point), positionKey(point)];
    const places = placesOfNames.get(name.toUpperCase());
    if (name && places?.size === 1 && places.has(place)) return point;
    const numbered = name || NAMES.numbered(point.number ?? String(i + 1));
    return { ...point, name: withCode(numbered, place, NMEA_NAME_MAX_LENGTH) };
  });
}

const routeId = (name: string) => sanitizeNmeaName(name).slice(0, ROUTE_ID_LENGTH);

/** The name of a route for a plotter, on which it doesn't replace another one: "Saint-Malo" can be the beginning of many. */
export function nameOfRoute(
  { id, name }: { id: string; name: string },
  saved: readonly { id: string; name: string }[],
): string {
  const isTaken = saved.some((other) => other.id !== id && routeId(other.name) === routeId(name));
  return isTaken ? withCode(routeId(name), id, ROUTE_ID_LENGTH) : name;
}

/** The sentence for one waypoint. */
export function buildGpwplSentence({ lat, lng }: LatLng, name: string): string {
  const folded = foldLongitude(lng);
  const place = [
    formatNmeaLatitude(lat),
    lat < 0 ? 'S' : 'N',
    formatNmeaLongitude(folded),
    folded < 0 ? 'W' : 'E',
  ];
  return wrapNmeaSentence(['GPWPL', ...place, name].join(','));
}

/**
 * The sentences for a route: its waypoints' names in order, split so that none is too long. The "c" says that they list the
 * complete route.
 */
export function buildGprteSentences(routeName: string, names: readonly string[]): string[] {
  const id = routeId(routeName);
  const headLength = `GPRTE,99,99,c,${id}`.length;
  const groups: string[][] = [];
  let bodyLength = MAX_BODY_LENGTH; // as if full, so that the first name begins a sentence
  for (const name of names) {
    const addedLength = name.length + 1;
    if (bodyLength + addedLength > MAX_BODY_LENGTH) {
      groups.push([]);
      bodyLength = headLength;
    }
    groups.at(-1)?.push(name);
    bodyLength += addedLength;
  }
  return groups.map((group, i) =>
    wrapNmeaSentence(['GPRTE', groups.length, i + 1, 'c', id, ...group].join(',')),
  );
}

/** All sentences for a plotter: each waypoint once, then the route. */
export function buildRouteSentences(routeName: string, waypoints: readonly NamedPosition[]): string[] {
  const names = pointNames(waypoints, NAMES);
  const keys = waypoints.map(positionKey);
  const nameOf = (waypoint: LatLng) => names[keys.indexOf(positionKey(waypoint))] as string;
  return [
    ...uniqueWaypointsByPosition(waypoints).map((waypoint) => buildGpwplSentence(waypoint, nameOf(waypoint))),
    ...buildGprteSentences(routeName, waypoints.map(nameOf)),
  ];
}
