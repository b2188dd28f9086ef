import { expect, test } from 'vitest';
import { decodedXml } from './decodedXml';
import { parseGpxRoutes } from './gpxRoutes';

/** Each route as "name: first point lat,lng; second point lat,lng (2 left out)". */
function imported(gpx: string): string[] {
  return parseGpxRoutes(gpx).map(({ name, waypoints, leftOut }) => {
    const points = waypoints.map((w) => `${w.name} ${w.lat},${w.lng}`).join('; ');
    return `${name}: ${points}${leftOut ? ` (${leftOut} left out)` : ''}`;
  });
}

const rte = (name: string, points: string) => `<rte>${name}${points}</rte>`;
const track = '<trk><name>Log</name><trkseg><trkpt lat="1" lon="1"/></trkseg></trk>';

test.each([
  {
    file: 'two routes and a track',
    gpx: `<gpx xmlns="urn:any">${rte('<name> Out </name>', '<rtept lat="48.1" lon="-4.5"><name>Brest</name></rtept>')}${rte('<name>Back</name>', '<rtept lat="1" lon="2"/>')}${track}</gpx>`,
    routes: ['Out: Brest 48.1,-4.5', 'Back: WPT 1 1,2'],
  },
  {
    file: 'a track of two segments and a route without points',
    gpx: '<gpx><rte><name>Empty</name></rte><trk><trkseg><trkpt lat="1" lon="1"/></trkseg><trkseg><trkpt lat="2" lon="1"/></trkseg></trk></gpx>',
    routes: ['Imported Route: WPT 1 1,1; WPT 2 2,1'],
  },
  {
    file: 'waypoints alone, named by the metadata',
    gpx: '<gpx><metadata><name>Marks</name></metadata><wpt lat="1" lon="2"><name><![CDATA[Rock & shoal]]></name></wpt></gpx>',
    routes: ['Marks: Rock & shoal 1,2'],
  },
  {
    file: 'invalid positions, a longitude beyond 180° and a decimal comma',
    gpx: `<gpx><rte><rtept lat="91" lon="0"/><rtept lat="4x.5" lon="0"/><rtept lat="1"/><rtept lat="-17,5" lon="190.25°"/></rte></gpx>`,
    routes: ['Imported Route: WPT 4 -17.5,-169.75 (3 left out)'],
  },
  {
    file: 'an undeclared namespace prefix, and a name within the extensions',
    gpx: '<g:gpx><g:rte><g:rtept lat="1" lon="2"><g:extensions><p:name>Buoy</p:name></g:extensions></g:rtept></g:rte></g:gpx>',
    routes: ['Imported Route: Buoy 1,2'],
  },
  { file: 'half a file', gpx: '<gpx><rte><rtept lat="1" lon="2"/>', routes: [] },
  { file: 'a web page', gpx: '<!doctype html><html><body>Not found</body></html>', routes: [] },
])('reading $file gives the routes $routes', ({ gpx, routes }) => expect(imported(gpx)).toEqual(routes));

test('a long track is simplified to at most 500 points and keeps its ends and its corner, also across the date line', () => {
  const points = Array.from({ length: 6000 }, (_, i) => {
    const lng = 179.5 + Math.min(i, 3000) / 3000;
    return `<trkpt lat="${Math.max(0, i - 3000) / 3000}" lon="${lng > 180 ? lng - 360 : lng}"/>`;
  });
  const [route] = parseGpxRoutes(`<gpx><trk><trkseg>${points.join('')}</trkseg></trk></gpx>`);
  const positions = route?.waypoints.map(({ lat, lng }) => [lat, Math.round(lng * 1e6) / 1e6]);
  expect(positions?.length).toBeLessThanOrEqual(500);
  for (const corner of [[0, 179.5], [0, -179.5], [0.9996666666666667, -179.5]]) // biome-ignore format: a row
    expect(positions).toContainEqual(corner);
});

// The second and the last file declare a wrong encoding.
test.each([
  { encoding: 'UTF-8', bytes: [0xc3, 0xae] },
  { encoding: 'utf-16', bytes: [0xc3, 0xae] },
  { encoding: 'ISO-8859-1', bytes: [0xee] },
  { encoding: 'UTF-8', bytes: [0xee] },
])('reads an "î" stored as the bytes $bytes in a file that declares $encoding', ({ encoding, bytes }) => {
  const header = new TextEncoder().encode(`<?xml version="1.0" encoding="${encoding}"?><name>`);
  expect(decodedXml(Uint8Array.from([...header, ...bytes]))).toMatch(/<name>î$/);
});
