import { SaxesParser } from 'saxes';
import { foldLongitude } from '../../../common/sphere';
import type { UserWaypoint } from '../routes/userRoute';
import { gpxChecksum } from './gpxFile';
import { thinnedPath } from './thinnedPath';

/** A route read from a GPX file. */
export interface GpxRouteImport {
  name: string;
  waypoints: UserWaypoint[];
  /** Number of points whose position is unreadable. The route skips them and may therefore cross land. */
  leftOut: number;
  /** The computed route as this program wrote it, for `withSharedPassage`, unless another program has changed the file since. */
  passage?: string | undefined;
}

/** Tracks are thinned to this number of waypoints, which keeps their shape and can still be edited. */
const MAX_TRACK_WAYPOINTS = 500;

const DEFAULT_NAME = 'Imported Route';

/** The raw texts of a point in the file. */
interface RawPoint {
  lat: string | undefined;
  lon: string | undefined;
  name?: string;
  desc?: string;
}

/** A route or a track. */
interface Line {
  name?: string;
  passage?: string;
  /** That of the route for which `passage` was written. */
  checksum?: string | undefined;
  points: RawPoint[];
}

interface GpxFile {
  /** The file's own name, else that of its metadata. */
  name: string | undefined;
  rte: Line[];
  trk: Line[];
  wpt: RawPoint[];
}

/**
 * Returns all routes of a GPX file. If it has no routes, returns its tracks, thinned; if it has no tracks either, its waypoints
 * as one route. Empty if the file has no valid position or isn't well-formed XML.
 */
export function parseGpxRoutes(text: string, now = Date.now()): GpxRouteImport[] {
  const file = readGpx(text);
  if (!file) return [];
  const withPoints = (lines: Line[]) => lines.filter(({ points }) => points.length > 0);
  const routes = withPoints(file.rte);
  const tracks = withPoints(file.trk);
  const lines = [routes, tracks].find(({ length }) => length > 0) ?? withPoints([{ points: file.wpt }]);
  const defaultName = file.trk.find(({ name }) => name !== undefined)?.name ?? file.name ?? DEFAULT_NAME;
  let waypointCount = 0;
  return lines.flatMap(({ name = defaultName, passage, checksum, points }) => {
    const validPoints = points.flatMap((point, i) => parsePoint(point, i + 1));
    const routePoints =
      lines === tracks ? numbered(thinnedPath(validPoints, MAX_TRACK_WAYPOINTS)) : validPoints;
    const waypoints = routePoints.map(({ lat, lng, name, note, number }) => {
      const id = `wp-gpx-${now}-${waypointCount++}`;
      return { id, lat, lng, name: name ?? `WPT ${number}`, ...(note && { note }) };
    });
    if (waypoints.length === 0) return [];
    const isUnchanged = passage !== undefined && checksum === gpxChecksum(name, waypoints);
    return [
      { name, waypoints, leftOut: points.length - validPoints.length, ...(isUnchanged && { passage }) },
    ];
  });
}

const numbered = <T>(points: T[]) => points.map((point, i) => ({ ...point, number: i + 1 }));

/**
 * Degrees with a decimal point or comma, perhaps followed by a degree sign. Further digits are refused, because they show that
 * the number is damaged.
 */
const DEGREES = /^\s*([+-]?(\d+([.,]\d*)?|[.,]\d+)(e[+-]?\d+)?)\D*$/i;

const parseDegrees = (text = '') => Number(DEGREES.exec(text)?.[1]?.replace(',', '.') ?? Number.NaN);

/** The point as a list of one, with its number in the route; empty if its position is invalid. */
function parsePoint({ lat, lon, name, desc }: RawPoint, number: number) {
  const latitude = parseDegrees(lat);
  const longitude = parseDegrees(lon);
  const isValid = Math.abs(latitude) <= 90 && Math.abs(longitude) <= 360;
  return isValid ? [{ lat: latitude, lng: foldLongitude(longitude), name, note: desc, number }] : [];
}

/** Parses the XML. Elements are recognised by their local names, because files use different namespaces. */
function readGpx(text: string): GpxFile | null {
  const rte: Line[] = [];
  const trk: Line[] = [];
  const wpt: RawPoint[] = [];
  const names: { gpx?: string; metadata?: string } = {};
  const path: string[] = [];
  let point: RawPoint | null = null;
  let content = '';

  const parser = new SaxesParser({ xmlns: false });
  parser.on('opentag', ({ name, attributes }) => {
    const tag = localName(name);
    const line = { rtept: rte, trkpt: trk }[tag]?.at(-1);
    if (tag === 'rte') rte.push({ points: [] });
    else if (tag === 'trk') trk.push({ points: [] });
    else if (line || tag === 'wpt') {
      point = { lat: attributes.lat, lon: attributes.lon };
      (line?.points ?? wpt).push(point);
    }
    const route = rte.at(-1);
    if (tag === 'passage' && route) route.checksum = attributes.of;
    path.push(tag);
    content = '';
  });
  const appendText = (text: string) => {
    content += text;
  };
  parser.on('text', appendText);
  parser.on('cdata', appendText);
  parser.on('closetag', () => {
    const tag = path.pop();
    if (tag === 'rtept' || tag === 'trkpt' || tag === 'wpt') point = null;
    if (tag === 'desc' && point) point.desc ??= content.trim();
    const route = rte.at(-1);
    if (tag === 'passage' && route && path.at(-2) === 'rte') route.passage = content;
    if (tag !== 'name') return;
    const parent = path.at(-1);
    const namedItem = point ?? { rte: route, trk: trk.at(-1) }[parent ?? ''];
    if (namedItem) namedItem.name ??= content.trim();
    else if (parent === 'gpx' || parent === 'metadata') names[parent] ??= content.trim();
  });
  try {
    parser.write(text).close();
  } catch {
    return null;
  }
  return { name: names.gpx ?? names.metadata, rte, trk, wpt };
}

const localName = (name: string) => name.slice(name.indexOf(':') + 1);
