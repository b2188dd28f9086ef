import * as v from 'valibot';
import { expect, test } from 'vitest';
import { OsmHarbours } from '../osm/osmHarbour';
import { recordOf } from '../osm/useHarbourRecord';
import { rescueCentreAt, weatherBroadcastIn } from './vhf';

test.each([
  { port: 'Dunkirk', lat: 51.05, lng: 2.37, centre: 'CROSS Gris-Nez' },
  { port: 'Dieppe', lat: 49.93, lng: 1.08, centre: 'CROSS Gris-Nez' },
  { port: 'Le Havre', lat: 49.48, lng: 0.1, centre: 'CROSS Jobourg' },
  { port: 'Cherbourg', lat: 49.65, lng: -1.62, centre: 'CROSS Jobourg' },
  { port: 'Granville', lat: 48.83, lng: -1.6, centre: 'CROSS Jobourg' },
  { port: 'Saint-Malo', lat: 48.64, lng: -2.03, centre: 'CROSS Corsen' },
  { port: 'Brest', lat: 48.38, lng: -4.49, centre: 'CROSS Corsen' },
  { port: 'Audierne', lat: 48.02, lng: -4.54, centre: 'CROSS Corsen' },
  { port: 'Concarneau', lat: 47.87, lng: -3.92, centre: 'CROSS Étel' },
  { port: 'Bayonne', lat: 43.53, lng: -1.52, centre: 'CROSS Étel' },
  { port: 'Port-Vendres', lat: 42.52, lng: 3.11, centre: 'CROSS La Garde' },
  { port: 'Bastia', lat: 42.7, lng: 9.45, centre: 'CROSS La Garde' },
])('the rescue centre of $port is $centre', ({ centre, ...position }) => {
  expect(rescueCentreAt(position, 'FR')).toBe(centre);
});

test('an overseas territory has its own rescue centre', () => {
  expect(rescueCentreAt({ lat: 14.47, lng: -60.87 }, 'MQ')).toBe('CROSS Antilles-Guyane');
});

test('other countries get no French rescue centre, and only their own weather broadcasts', () => {
  expect(rescueCentreAt({ lat: 37.94, lng: 23.63 }, 'GR')).toBeNull();
  expect(rescueCentreAt({ lat: 36.9, lng: -76 }, 'US')).toBeNull();
  expect(weatherBroadcastIn('US')?.[0 as never]).toContain('WX'); // the American weather channels
  expect(weatherBroadcastIn('GR')).toBeNull();
});

test('a harbour is matched with an OpenStreetMap record by its name, within two miles', () => {
  const node = (id: number, name: string, lat: number) => ({
    type: 'node',
    id,
    lat,
    lon: 7.12,
    tags: { name },
  });
  const records = v.parse(OsmHarbours, {
    elements: [node(1, 'Port Vauban', 43.585), node(2, 'Port Gallice', 43.586), node(3, 'Port Vauban', 43.7)],
  });
  const port = { lat: 43.587, lng: 7.12 };
  expect(recordOf({ name: 'Port Vauban, Antibes', ...port }, records)?.id).toBe('node/1');
  expect(recordOf({ name: 'Antibes', ...port }, records)).toBeNull();
});
