import { foldLongitude } from '../../../common/sphere';
import { escapeXml, gpxPosition } from '../gpx/gpxFile';
import { type NamedPosition, type NameStyle, pointNames } from '../gpx/pointNames';

/** A route to save or send, made by `routeToExport`. */
export interface RouteToExport {
  id: string;
  name: string;
  waypoints: readonly NamedPosition[];
  /** A computed route as this program has it (`sharedPassage`). */
  passage?: string | undefined;
}

/** Writes a GPX 1.1 file with the extensions of one brand of plotters. */
export type PlotterGpx = (route: RouteToExport, time: Date) => string;

/** Also escapes apostrophes, which some plotters need. */
export const escapeGpxText = (text: string) => escapeXml(text).replaceAll("'", '&apos;');

/** Names in the files for plotters. Numbers have three digits: "WPT 003". */
const NAMES: NameStyle = {
  written: (name) => escapeGpxText(name).trim(),
  numbered: (number) => `WPT ${number.replace(/^\d+/, (digits) => digits.padStart(3, '0'))}`,
  counted: (name, count) => `${name} ${count}`,
};

/** A number in millionths, as eight hexadecimal digits without its sign. */
const hex8 = (value: number) =>
  Math.abs(Math.round(value * 1_000_000))
    .toString(16)
    .padStart(8, '0')
    .slice(-8);

/**
 * An identifier made of position and index. It is the same at each export, so a plotter that receives the route again replaces
 * the waypoint.
 */
export const waypointGuid = (lat: number, lng: number, index: number) =>
  `${hex8(lat)}-${hex8(foldLongitude(lng))}-${hex8(index + 1)}-brivanta`;

/** "Brest → Lisbonne" becomes "brest-lisbonne": older plotters can't read other file names. */
export function routeFileSlug(name: string): string {
  const slug = name
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '');
  return slug.slice(0, 60) || 'route';
}

/** How a brand's file differs from the others. */
interface GpxDialect {
  creator: string;
  /** Attributes of the root element besides the standard ones. */
  namespaces: string[];
  description?: string;
  /** Returns the lines within a waypoint. `names` are the lines with its name and note. */
  waypoint: (names: string[], guid: string) => string[];
  /** Returns the lines of the whole route. */
  route: (name: string, points: { position: string; names: string[] }[]) => string[];
}

const indented = (lines: readonly string[]) => lines.map((line) => `  ${line}`);
const element = (tag: string, children: readonly string[], attributes = '') => [
  `<${tag}${attributes && ' '}${attributes}>`,
  ...indented(children),
  `</${tag}>`,
];

function gpxFile({ name, waypoints }: RouteToExport, time: Date, dialect: GpxDialect): string {
  const { creator, namespaces, description, waypoint, route } = dialect;
  const title = escapeGpxText(name);
  const pointsNames = pointNames(waypoints, NAMES);
  const points = waypoints.map((w, i) => ({
    position: gpxPosition(w),
    names: [`<name>${pointsNames[i]}</name>`, ...(w.note ? [`<desc>${escapeGpxText(w.note)}</desc>`] : [])],
    guid: waypointGuid(w.lat, w.lng, i),
  }));
  const metadata = [
    `<name>${title}</name>`,
    ...(description ? [`<desc>${description}</desc>`] : []),
    `<time>${time.toISOString()}</time>`,
  ];
  const attributes = [
    'version="1.1"',
    `creator="${creator}"`,
    'xmlns="http://www.topografix.com/GPX/1/1"',
    ...namespaces,
  ];
  const children = [
    ...element('metadata', metadata),
    ...points.flatMap((point) => element('wpt', waypoint(point.names, point.guid), point.position)),
    ...route(title, points),
  ];
  return ['<?xml version="1.0" encoding="UTF-8"?>', ...element('gpx', children, attributes.join(' '))].join(
    '\n',
  );
}

const LIGHTHOUSE = 'xmlns:lighthouse="http://www.raymarine.com/lighthouse/1.0"';

export const raymarineGpx: PlotterGpx = (route, time) =>
  gpxFile(route, time, {
    creator: 'Brivanta (Raymarine LightHouse)',
    namespaces: [LIGHTHOUSE],
    waypoint: (names, guid) => [
      ...names,
      '<sym>Waypoint</sym>',
      '<type>WPT</type>',
      ...element(
        'extensions',
        element(
          'lighthouse:waypoint',
          ['<lighthouse:symbol>Waypoint</lighthouse:symbol>', `<lighthouse:guid>${guid}</lighthouse:guid>`],
          LIGHTHOUSE,
        ),
      ),
    ],
    route: (title, points) =>
      element('rte', [
        `<name>${title}</name>`,
        '<type>Route</type>',
        ...points.flatMap(({ position, names }) =>
          element('rtept', [...names, '<sym>Waypoint</sym>', '<type>WPT</type>'], position),
        ),
      ]),
  });

/** 18 bytes, as Garmin's schema requires. */
const GARMIN_SUBCLASS = '0'.repeat(36);

export const garminGpx: PlotterGpx = (route, time) =>
  gpxFile(route, time, {
    creator: 'Brivanta (Garmin)',
    namespaces: [
      'xmlns:gpxx="http://www.garmin.com/xmlschemas/GpxExtensions/v3"',
      'xmlns:xsi="http://www.w3.org/2001/XMLSchema-instance"',
      `xsi:schemaLocation="${[
        'http://www.topografix.com/GPX/1/1 http://www.topografix.com/GPX/1/1/gpx.xsd',
        'http://www.garmin.com/xmlschemas/GpxExtensions/v3 http://www.garmin.com/xmlschemas/GpxExtensionsv3.xsd',
      ].join(' ')}"`,
    ],
    waypoint: (names) => [
      `<time>${time.toISOString()}</time>`,
      ...names,
      '<sym>Anchor</sym>',
      '<type>user</type>',
      ...element(
        'extensions',
        element('gpxx:WaypointExtension', ['<gpxx:DisplayMode>SymbolAndName</gpxx:DisplayMode>']),
      ),
    ],
    route: (title, points) =>
      element('rte', [
        `<name>${title}</name>`,
        ...element(
          'extensions',
          element('gpxx:RouteExtension', [
            '<gpxx:IsAutoNamed>false</gpxx:IsAutoNamed>',
            '<gpxx:DisplayColor>Magenta</gpxx:DisplayColor>',
          ]),
        ),
        ...points.flatMap(({ position, names }) =>
          element(
            'rtept',
            [
              ...names,
              '<sym>Anchor</sym>',
              ...element(
                'extensions',
                element('gpxx:RoutePointExtension', [`<gpxx:Subclass>${GARMIN_SUBCLASS}</gpxx:Subclass>`]),
              ),
            ],
            position,
          ),
        ),
      ]),
  });

export const bgSimradGpx: PlotterGpx = (route, time) =>
  gpxFile(route, time, {
    creator: 'Brivanta (B&amp;G / Simrad)',
    namespaces: ['xmlns:opencpn="http://www.opencpn.org"'],
    waypoint: (names, guid) => [
      `<time>${time.toISOString()}</time>`,
      ...names,
      '<sym>diamond</sym>',
      '<type>WPT</type>',
      ...element('extensions', [
        `<opencpn:guid>${guid}</opencpn:guid>`,
        '<opencpn:viz>1</opencpn:viz>',
        '<opencpn:viz_name>1</opencpn:viz_name>',
      ]),
    ],
    route: (title, points) =>
      element('rte', [
        `<name>${title}</name>`,
        ...element('extensions', [
          `<opencpn:guid>${escapeGpxText(route.id)}-brivanta</opencpn:guid>`,
          '<opencpn:viz>1</opencpn:viz>',
        ]),
        ...points.flatMap(({ position, names }) =>
          element('rtept', [...names, '<sym>diamond</sym>', '<type>WPT</type>'], position),
        ),
      ]),
  });

export const navionicsGpx: PlotterGpx = (route, time) =>
  gpxFile(route, time, {
    creator: 'Brivanta (Navionics)',
    namespaces: ['xmlns:navionics="http://www.navionics.com/xmlschemas/1.0"'],
    description: 'Exported for Navionics Boating',
    waypoint: (names) => [
      ...names,
      '<sym>Dot</sym>',
      ...element('extensions', [
        '<navionics:color>#ffaa00</navionics:color>',
        '<navionics:icon>waypoint</navionics:icon>',
      ]),
    ],
    route: (title, points) =>
      element('trk', [
        `<name>${title}</name>`,
        ...element('extensions', ['<navionics:color>#ff6600</navionics:color>']),
        ...element(
          'trkseg',
          points.map(({ position }) => `<trkpt ${position}></trkpt>`),
        ),
      ]),
  });
