import { SaxesParser } from 'saxes';
import { expect, test } from 'vitest';
import { gpxRouteFile } from '../gpx/gpxFile';
import { parseGpxRoutes } from '../gpx/gpxRoutes';
import { kmlRouteFile } from './kmlFile';
import {
  bgSimradGpx,
  garminGpx,
  navionicsGpx,
  type RouteToExport,
  raymarineGpx,
  routeFileSlug,
  waypointGuid,
} from './plotterGpx';

const route = {
  id: 'r-1766462400000',
  name: `<Tom> & "Jerry's"\u0007`,
  waypoints: [
    { lat: -17.5, lng: 179.99999999, name: `Île d'Yeu & <b>` },
    { lat: -18.25, lng: 181.5, name: ' \u0000 ' },
    { lat: -19, lng: -177 },
  ],
};
const time = new Date('2026-03-05T10:11:12.345Z');
const places = [
  { lat: -17.5, lng: -180 },
  { lat: -18.25, lng: -178.5 },
  { lat: -19, lng: -177 },
];
const names = [`Île d'Yeu & <b>`, 'WPT 002', 'WPT 003'];

test.each([
  { plotter: 'Raymarine', write: raymarineGpx, names },
  { plotter: 'Garmin', write: garminGpx, names },
  { plotter: 'B&G', write: bgSimradGpx, names },
  { plotter: 'Navionics', write: navionicsGpx, names: ['WPT 1', 'WPT 2', 'WPT 3'] }, // a track has no names
])('a route for $plotter can be read back, with special characters in its names', ({ write, names }) => {
  const waypoints = places.map((place, i) => ({ ...place, name: names[i] }));
  expect(parseGpxRoutes(write(route, time), 1)).toMatchObject([{ name: `<Tom> & "Jerry's"`, waypoints }]);
});

test('a KML file is valid XML, and its line and placemarks have the waypoints’ positions', () => {
  const texts: Record<string, string[]> = {};
  let text = '';
  const parser = new SaxesParser({ xmlns: true });
  parser.on('text', (more) => {
    text = more;
  });
  parser.on('closetag', ({ name }) => {
    texts[name] = [...(texts[name] ?? []), text];
  });
  parser.write(kmlRouteFile(route.name, route.waypoints, time)).close();
  const [line, ...points] = texts.coordinates ?? [];
  expect(line?.trim().split(/\s+/)).toEqual(points);
  expect(points).toEqual([
    '-180.000000,-17.500000,0',
    '-178.500000,-18.250000,0',
    '-177.000000,-19.000000,0',
  ]);
  expect(texts.name).toEqual([`<Tom> & "Jerry's"`, `<Tom> & "Jerry's"`, `Île d'Yeu & <b>`, '  ', 'WPT 3']);
});

test.each([
  {
    file: 'GPX',
    write: ({ name, waypoints }: RouteToExport) => gpxRouteFile(name, waypoints, time),
    three: '3',
  },
  {
    file: 'KML',
    write: ({ name, waypoints }: RouteToExport) => kmlRouteFile(name, waypoints, time),
    three: '3',
  },
  { file: 'Garmin’s GPX', write: (route: RouteToExport) => garminGpx(route, time), three: '003' },
])(
  'no two places have one name in a file of the form $file, so a plotter can’t mix them up',
  ({ write, three }) => {
    const [here, there] = [
      { lat: 1, lng: 179 },
      { lat: 2, lng: -179 },
    ];
    const waypoints = [
      { ...here, name: 'Anchorage' },
      { ...there, name: 'anchorage ' },
      { lat: 3, lng: 0, number: '3' },
      { lat: 4, lng: 0, number: '3.1' },
      { ...here, name: 'Anchorage' },
    ];
    const file = write({ ...route, name: 'Out', waypoints });
    const names = [...file.matchAll(/<name>(.*)<\/name>/g)].map(([, name]) => name).slice(-5);
    expect(names.map((name) => name?.replace(/ +/, ' '))).toEqual([
      'Anchorage',
      'anchorage 2',
      `WPT ${three}`,
      `WPT ${three}.1`,
      'Anchorage',
    ]);
  },
);

test('waypoints and routes have unique identifiers', () => {
  // Latitude, longitude and number in millionths, as hexadecimal digits.
  expect(waypointGuid(43.5, -5.25, 0)).toBe('0297c1e0-00501bd0-000f4240-brivanta');
  const guids = bgSimradGpx(route, time).match(/(?<=<opencpn:guid>)[^<]+/g);
  expect(new Set(guids).size).toBe(4);
  expect(guids?.at(-1)).toBe('r-1766462400000-brivanta');
  expect(/<gpxx:Subclass>(0+)</.exec(garminGpx(route, time))?.[1]).toHaveLength(36); // 18 bytes
});

test.each([
  ['Brest → Lisbonne été', 'brest-lisbonne-t'],
  ['?!', 'route'],
  ['a'.repeat(80), 'a'.repeat(60)],
])('the file name of the route "%s" begins with "%s"', (name, slug) =>
  expect(routeFileSlug(name)).toBe(slug),
);
