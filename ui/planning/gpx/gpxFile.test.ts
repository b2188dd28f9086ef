import { expect, test } from 'vitest';
import { gpxRouteFile, routeFileName } from './gpxFile';
import { parseGpxRoutes } from './gpxRoutes';

test('a written route can be read back, with special characters in its names', () => {
  const waypoints = [
    { lat: 43.5, lng: -7.25, name: 'Smith & <Sons> "A"', note: 'Wait <18h> here' },
    { lat: -17.75, lng: 179.99999999 },
    { lat: 0, lng: 0, name: `Bell\u0007 \ud800🐬` },
  ];
  const file = gpxRouteFile('Out\u0000 & back', waypoints, new Date(0));
  expect(file).toContain('<rtept lat="43.500000" lon="-7.250000">');
  expect(parseGpxRoutes(file, 1)).toMatchObject([
    {
      name: 'Out & back',
      waypoints: [
        { lat: 43.5, lng: -7.25, name: 'Smith & <Sons> "A"', note: 'Wait <18h> here' },
        { lat: -17.75, lng: -180, name: 'WPT 2' },
        { name: 'Bell 🐬' },
      ],
    },
  ]);
});

test('a file is named after its route', () =>
  expect(routeFileName('Brivanta  Route', 'gpx')).toBe('brivanta-route.gpx'));
