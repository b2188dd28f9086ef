import { expect, test } from 'vitest';
import { snapToPassagePoint } from './passagePoints';

const cape = { lat: -55.983, lng: -67.267 };
const atTheCape = (lat: number) => lat === cape.lat;
const nowhere = () => false;

test.each([
  { click: '2.9 NM off', lat: -56.0313, isLand: nowhere, placed: { ...cape, name: 'Cape Horn' } },
  { click: 'off a cape ashore', lat: -56.0313, isLand: atTheCape, placed: { lat: -56.0313, lng: cape.lng, name: 'Cape Horn' } }, // biome-ignore format: a row
  { click: 'ashore too', lat: -56.0313, isLand: () => true, placed: { ...cape, name: 'Cape Horn' } },
  {
    click: 'before the land is there',
    lat: -56.0313,
    isLand: null,
    placed: { lat: -56.0313, lng: cape.lng, name: 'Cape Horn' },
  },
  { click: '3.1 NM off', lat: -56.0347, isLand: nowhere, placed: { lat: -56.0347, lng: cape.lng } },
])('a click $click', ({ lat, isLand, placed }) => {
  expect(snapToPassagePoint(lat, cape.lng, isLand)).toEqual(placed);
});

test('between two named points the nearer one counts', () => {
  expect(snapToPassagePoint(35.98, -5.596, nowhere).name).toBe('Strait of Gibraltar');
  expect(snapToPassagePoint(35.99, -5.6, nowhere).name).toBe('Punta de Tarifa');
});
