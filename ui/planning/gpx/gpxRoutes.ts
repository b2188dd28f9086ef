import { SaxesParser } from 'saxes';
import { foldLongitude } from '../../../common/sphere';
import type { UserWaypoint } from '../routes/userRoute';
import { thinnedPath } from './thinnedPath';

export interface GpxRouteImport {
  name: string;
  waypoints: UserWaypoint[];
  /** The number of points whose position can't be read: the way between their neighbours is another one. */
  leftOut: number;
}

/** At most 500 waypoints from a track: they keep its shape and can still be edited. */
const TRACK_WAYPOINTS = 500;

const DEFAULT_NAME = 'Imported Route';

/** A point as it stands in the file, unchecked. */
interface Point {
  lat: string | undefined;
  lon: string | undefined;
  name?: string;
  desc?: string;
}

interface Line {
  name?: string;
  points: Point[];
}

interface GpxFile {
  /** The file's own name, else that of its metadata. */
  name: string | undefined;
  rte: Line[];
  trk: Line[];
  wpt: Point[];
}

/**
 * Every route of a GPX file; without routes every track, thinned; without either, its waypoints as one
 * route. Empty when the file holds no usable position or isn't well-formed.
 */
export function parseGpxRoutes(text: string, now = Date.now()): GpxRouteImport[] {
  const file = readGpx(text);
  if (!file) return [];
  const filled = (lines: Line[]) => lines.filter(({ points }) => points.length > 0);
  const routes = filled(file.rte);
  const tracks = filled(file.trk);
  const lines = [routes, tracks].find(({ length }) => length > 0) ?? filled([{ points: file.wpt }]);
  const fallback = file.trk.find(({ name }) => name !== undefined)?.name ?? file.name ?? DEFAULT_NAME;
  let count = 0;
  return lines.flatMap(({ name = fallback, points }) => {
    const placed = points.flatMap((point, i) => place(point, i + 1));
    const kept = lines === tracks ? numbered(thinnedPath(placed, TRACK_WAYPOINTS)) : placed;
    const waypoints = kept.map(({ lat, lng, name, note, number }) => {
      const id = `wp-gpx-${now}-${count++}`;
      return { id, lat, lng, name: name ?? `WPT ${number}`, ...(note && { note }) };
    });
    return waypoints.length > 0 ? [{ name, waypoints, leftOut: points.length - placed.length }] : [];
  });
}

const numbered = <T>(points: T[]) => points.map((point, i) => ({ ...point, number: i + 1 }));

/** Some devices write a decimal comma, or a sign behind the degrees. More digits behind one mean a damaged number. */
const DEGREES = /^\s*([+-]?(\d+([.,]\d*)?|[.,]\d+)(e[+-]?\d+)?)\D*$/i;

/** Empty when the position is invalid. */
function place({ lat, lon, name, desc }: Point, number: number) {
  const [latitude = NaN, longitude = NaN] = [lat, lon].map((text = '') =>
    Number(DEGREES.exec(text)?.[1]?.replace(',', '.') ?? NaN),
  );
  const onEarth = Math.abs(latitude) <= 90 && Math.abs(longitude) <= 360;
  return onEarth ? [{ lat: latitude, lng: foldLongitude(longitude), name, note: desc, number }] : [];
}

/** Elements are recognised by their local name, because files use different namespaces. */
function readGpx(text: string): GpxFile | null {
  const rte: Line[] = [];
  const trk: Line[] = [];
  const wpt: Point[] = [];
  const names: { gpx?: string; metadata?: string } = {};
  const path: string[] = [];
  let point: Point | null = null;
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
    path.push(tag);
    content = '';
  });
  const read = (more: string) => {
    content += more;
  };
  parser.on('text', read);
  parser.on('cdata', read);
  parser.on('closetag', () => {
    const tag = path.pop();
    if (tag === 'rtept' || tag === 'trkpt' || tag === 'wpt') point = null;
    if (tag === 'desc' && point) point.desc ??= content.trim();
    if (tag !== 'name') return;
    const parent = path.at(-1);
    const named = point ?? { rte: rte.at(-1), trk: trk.at(-1) }[parent ?? ''];
    if (named) named.name ??= content.trim();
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
